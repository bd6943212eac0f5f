#pragma once

#include <map>
#include <string>

#include "engine/component.h"
#include "frame/sound/audio_clip_infos.h"

namespace engine {
class AudioSource;
}

// Plays the sounds of the characters by name; unknown names play nothing.
//   AudioPlay::PlayAudio(object()->Get<AudioSource>(), Define::ClipName::bus_sound);
class AudioPlay {
 public:
  static void Init();
  static void PlayAudio(engine::Ref<engine::AudioSource> source, const std::string& clipName);
  static void StopAudio(engine::Ref<engine::AudioSource> source);
  static void PlayAudioOneShot(const std::string& clipName, engine::Vec3 position);

 private:
  static const AudioClipInfos* Find(const std::string& clipName);
  static std::map<std::string, AudioClipInfos>* clipInfos;
};
