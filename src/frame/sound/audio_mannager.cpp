/*
 * Plays music on one source and other sounds on a pool of ten, all under one object that is kept
 * across scenes. Instance makes the component when needed, OnCreate builds the sources, and
 * OnFrame moves the music on. The sound methods choose a pooled source and end in PlayOn. Volumes
 * are static, so they can be set before the component exists; OnCreate applies them.
 */
#include "frame/sound/audio_mannager.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/sound/audio.h"
#include "engine/world.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

using engine::Asset;
using engine::AudioClip;
using engine::AudioSource;
using engine::Ref;

ENGINE_COMPONENT(AudioMannager);

namespace {

constexpr int kChannels = 10;
constexpr float kMusicDistance = 120;

}  // namespace

Ref<AudioMannager> AudioMannager::_instacne;
float AudioMannager::musicVolume = 0.75f;
float AudioMannager::sfxVolume = 0.75f;

AudioMannager& AudioMannager::Instance() {
  if (!_instacne && !engine::Find("AudioMannager")) engine::NewObject("AudioMannager")->Add<AudioMannager>();
  return *_instacne;
}

void AudioMannager::Fields(engine::Fields& f) {
  f("musicList", music_list_);
  f("playMusic", play_music_);
}

void AudioMannager::OnCreate() {
  _instacne = this;
  engine::KeepAcrossScenes(object());
  music_source_ = object()->Add<AudioSource>();
  // A single piece repeats by itself. With two or more, looping must be off, since OnFrame waits
  // for the source to stop before it starts the next.
  music_source_->SetLoop(music_list_.size() <= 1);
  music_source_->SetVolume(musicVolume);
  // Keeps the music apart from the effects volume, which is set for the whole engine through
  // Audio::SetVolume and not source by source.
  music_source_->SetIgnoreListenerVolume(true);
  music_source_->SetDistance(kMusicDistance);
  PlayMusicID(0);
  for (int k = 1; k <= kChannels; ++k)
    audio_source_list_.push_back(engine::NewObject("AudioSource" + std::to_string(k), object())->Add<AudioSource>());
  engine::Audio::SetVolume(sfxVolume);
}

void AudioMannager::PlayMusicID(int id) {
  // The range check also covers an empty list: OnCreate asks for piece 0, and 0 >= 0 returns here.
  if (!play_music_ || id < 0 || id >= static_cast<int>(music_list_.size())) return;
  piece_ = id;
  music_source_->SetClip(music_list_[id]);
  music_source_->Play();
}

void AudioMannager::OnFrame() {
  // Wraps around at the end: with three pieces, piece 2 is followed by (2 + 1) % 3 = 0.
  if (music_list_.size() > 1 && !music_source_->Playing())
    PlayMusicID((piece_ + 1) % static_cast<int>(music_list_.size()));
}

void AudioMannager::ButtonClick() { PlaySound("ui_button_click", true); }

void AudioMannager::PlaySound(const std::string& audioName, bool isMainGame) {
  using Pellmora::Asset::AssetManager;
  _PlaySound(AssetManager::Instance().LoadAsset<AudioClip>(GameConfigs::GetAudioPath(audioName)), isMainGame);
}

void AudioMannager::_PlaySound(Asset<AudioClip> clip, bool isMainGame) {
  if (isMainGame && MiniGameOpen) return;
  PlayOn(FreeChannel(), clip, false);
}

// Stopping comes before the MiniGameOpen test, so a loop can be ended while a mini-game is open,
// though none can be started. Starting prefers a source that already holds the clip, so repeated
// calls restart it there and do not take up further sources.
void AudioMannager::PlayLoopSound(Asset<AudioClip> clip, bool isLoop, bool isPlay) {
  if (!isPlay) {
    if (const Ref<AudioSource> channel = ChannelWith(clip, true)) {
      channel->SetLoop(false);
      channel->Stop();
    }
    return;
  }
  if (MiniGameOpen) return;
  const Ref<AudioSource> same = ChannelWith(clip, false);
  PlayOn(same ? same : FreeChannel(), clip, isLoop);
}

// The first idle one; when all play, the sound on the first is cut.
Ref<AudioSource> AudioMannager::FreeChannel() const {
  const auto idle =
      std::ranges::find_if(audio_source_list_, [](Ref<AudioSource> source) { return !source->Playing(); });
  return idle == audio_source_list_.end() ? audio_source_list_.front() : *idle;
}

Ref<AudioSource> AudioMannager::ChannelWith(const Asset<AudioClip>& clip, bool playing) const {
  const auto found = std::ranges::find_if(audio_source_list_, [&](Ref<AudioSource> source) {
    // With `playing` false, an idle source that still holds the clip counts as well.
    return source->Clip() == clip && (!playing || source->Playing());
  });
  return found == audio_source_list_.end() ? nullptr : *found;
}

void AudioMannager::PlayOn(Ref<AudioSource> channel, const Asset<AudioClip>& clip, bool loop) {
  channel->SetClip(clip);
  channel->SetLoop(loop);
  channel->Play();
}

void AudioMannager::SetSFXVolume(float val) {
  sfxVolume = val;
  engine::Audio::SetVolume(val);
}

void AudioMannager::SetMusicVolume(float val) {
  musicVolume = val;
  // Before OnCreate there is no source to change; the stored value is applied when the source is
  // made.
  if (_instacne && _instacne->music_source_) _instacne->music_source_->SetVolume(val);
}
