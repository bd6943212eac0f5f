#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/component.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

// Music and the sounds of the interface:
//   AudioMannager::Instance().ButtonClick();   AudioMannager::Instance().PlaySound("ui_get_star");
class AudioMannager : public engine::Component {
 public:
  static AudioMannager& Instance();

  void PlayMusicID(int id);  // the others follow it
  void ButtonClick();
  // Sounds of the main game are silent while a mini-game with sounds of its own is open.
  inline static bool MiniGameOpen = false;
  void PlaySound(const std::string& audioName, bool isMainGame = true);
  void _PlaySound(engine::Asset<engine::AudioClip> clip, bool isMainGame = true);
  void PlayLoopSound(engine::Asset<engine::AudioClip> clip, bool isLoop, bool isPlay);

  static void SetSFXVolume(float val);  // interface sounds and the voices in the scene
  static void SetMusicVolume(float val);
  static float GetMusicVolume() { return musicVolume; }
  static float GetSFXVolume() { return sfxVolume; }

  void OnCreate() override;
  void OnFrame() override;
  void Fields(engine::Fields& f) override;

 private:
  engine::Ref<engine::AudioSource> FreeChannel() const;
  engine::Ref<engine::AudioSource> ChannelWith(const engine::Asset<engine::AudioClip>& clip, bool playing) const;
  void PlayOn(engine::Ref<engine::AudioSource> channel, const engine::Asset<engine::AudioClip>& clip, bool loop);

  static engine::Ref<AudioMannager> _instacne;
  static float musicVolume, sfxVolume;

  engine::Ref<engine::AudioSource> music_source_;
  std::vector<engine::Ref<engine::AudioSource>> audio_source_list_;
  std::vector<engine::Asset<engine::AudioClip>> music_list_;
  int piece_ = 0;  // of music_list_, that plays
  bool play_music_ = true;
};
