#pragma once

#include <string>

#include "engine/assets/asset.h"

namespace engine {
class AudioClip;
}

// A row of table "ClipsInfos": a sound that characters make.
struct AudioClipInfos {
  std::string age, sex;
  std::string loop = "0";  // it loops when this contains "1"
  std::string clip_name;
  engine::Asset<engine::AudioClip> audioClip;  // empty until loaded
};
