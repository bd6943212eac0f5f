/*
 * Keeps the mixer's channels in step with the engine's voices. Each call of Play starts voices
 * that have no channel yet, passes on volume and pan, tells the engine which voices have run out,
 * and fades out channels whose voice has left the list. An entry's index in channels_ is the
 * mixer's channel number, so the vector must keep its size and order. Converted samples stay in
 * known_ until the end, because the mixer plays straight from them.
 */
#include "display/sounds.h"

#include <algorithm>
#include <cmath>

#include "engine/log.h"

namespace display {

namespace {

constexpr int kChannels = 32;
constexpr int kBuffer = 512;      // samples ahead
constexpr int kFade = 80;         // milliseconds; a sound that stops at once clicks
constexpr double kAtOnce = 0.05;  // seconds

// Each sample twice, for both ears; a higher pitch takes larger steps.
std::vector<int16_t> ForBothEars(const std::vector<int16_t>& samples, float pitch) {
  std::vector<int16_t> both;
  // The pitch must be above 0, which Find checks. At pitch 2, 1000 samples become 500 pairs taken
  // from places 0, 2, 4 and so on; at 0.5 they become 2000 pairs, each sample serving two.
  const auto count = static_cast<size_t>(static_cast<float>(samples.size()) / pitch);
  both.reserve(2 * count);
  for (size_t i = 0; i < count; ++i) {
    const size_t from = std::min(static_cast<size_t>(static_cast<float>(i) * pitch), samples.size() - 1);
    both.insert(both.end(), 2, samples[from]);
  }
  return both;
}

}  // namespace

Sounds::Sounds() {
  open_ = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
          Mix_OpenAudioDevice(engine::AudioClip::kRate, AUDIO_S16SYS, 2, kBuffer, nullptr, 0) == 0;
  if (open_) {
    channels_.resize(static_cast<size_t>(Mix_AllocateChannels(kChannels)));
  } else {
    engine::LogInfo("no sound: {}", SDL_GetError());
  }
}

Sounds::~Sounds() {
  if (open_) {
    Mix_HaltChannel(-1);
    // A quick-loaded chunk doesn't own its samples; their vectors free them after this body, when
    // nothing plays any more.
    for (auto& [key, sound] : known_) Mix_FreeChunk(sound.chunk);
    Mix_CloseAudio();
  }
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Sounds::Play(bool silently) {
  if (!open_) return;
  Mix_MasterVolume(silently ? 0 : MIX_MAX_VOLUME);
  for (Playing& channel : channels_) channel.heard = false;
  for (const engine::Voice& voice : engine::Audio::Voices()) {
    auto channel = std::ranges::find(channels_, voice.number, &Playing::voice);
    if (channel == channels_.end()) {
      if (voice.volume <= 0 || AddsNothing(voice)) continue;
      channel = std::ranges::find(channels_, 0u, &Playing::voice);
      Mix_Chunk* chunk = channel == channels_.end() ? nullptr : Find(voice);
      const int number = static_cast<int>(channel - channels_.begin());
      if (!chunk || Mix_PlayChannel(number, chunk, voice.loop ? -1 : 0) < 0) continue;
      *channel = {.voice = voice.number, .clip = voice.clip.Get(), .since = voice.since};
    }
    const int number = static_cast<int>(channel - channels_.begin());
    // The voice has run out. Since heard stays false, the last loop frees its channel in this same
    // call.
    if (Mix_Playing(number) == 0) {
      engine::Audio::Ended(voice.number);
      continue;
    }
    channel->heard = true;
    channel->volume = voice.volume;
    Mix_Volume(number, static_cast<int>(std::clamp(voice.volume, 0.f, 1.f) * MIX_MAX_VOLUME));
    // In the middle both ears get 255; a pan of 0.5 leaves the left 127 and the right 255.
    const auto share = [](float pan) { return static_cast<Uint8>(255 * std::clamp(1 - pan, 0.f, 1.f)); };
    Mix_SetPanning(number, share(voice.pan), share(-voice.pan));
  }
  for (size_t i = 0; i < channels_.size(); ++i) {
    // A fading channel keeps its voice number until it is silent, so no new voice can take it.
    // Asking whether it fades already keeps each call from starting the fade again.
    if (channels_[i].voice == 0 || channels_[i].heard) continue;
    const int number = static_cast<int>(i);
    if (Mix_Playing(number) == 0)
      channels_[i] = {};
    else if (Mix_FadingChannel(number) == MIX_NO_FADING)
      Mix_FadeOutChannel(number, kFade);
  }
}

// The same sound many times at once, as when all staff are paid, is only a bang.
bool Sounds::AddsNothing(const engine::Voice& voice) const {
  return std::ranges::any_of(channels_, [&](const Playing& other) {
    return other.voice != 0 && other.clip == voice.clip.Get() && std::abs(other.since - voice.since) < kAtOnce &&
           other.volume >= voice.volume;
  });
}

Mix_Chunk* Sounds::Find(const engine::Voice& voice) {
  if (voice.clip->Samples().empty() || voice.pitch <= 0) return nullptr;
  // Pitches that round to the same hundredth, such as 1 and 1.004, share the samples made for the
  // first.
  Sound& sound = known_[{voice.clip.Get(), static_cast<int>(std::lround(voice.pitch * 100))}];
  if (!sound.chunk) {
    sound.clip = voice.clip;
    sound.samples = ForBothEars(voice.clip->Samples(), voice.pitch);
    sound.chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(sound.samples.data()),
                                    static_cast<Uint32>(sound.samples.size() * sizeof(int16_t)));
  }
  return sound.chunk;
}

}  // namespace display
