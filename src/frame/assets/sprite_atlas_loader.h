#pragma once

#include <memory>

#include "engine/assets/asset_source.h"
#include "engine/names.h"

// Loads a sprite atlas when content asks for one that isn't there yet, for the whole run.
class SpriteAtlasLoader : public Component {
 public:
  void OnCreate() override;

 private:
  std::unique_ptr<engine::AssetSource> source_;
};
