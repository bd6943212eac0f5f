#include "tools/pack/sound_recipe.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/sound/audio_clip.h"
#include "tools/pack/score.h"

namespace pack {

namespace {

using Samples = std::vector<float>;
constexpr float kRate = engine::AudioClip::kRate;
constexpr float kSilence = 0.004f;  // an echo below this is over
constexpr float kLoudest = 0.89f;

// Always the same numbers, so that the same recipe makes the same file.
class Dice {
 public:
  explicit Dice(uint32_t seed) : state_(seed * 2654435761u + 1) {}
  float Next() {  // -1 ... 1
    state_ ^= state_ << 13;
    state_ ^= state_ >> 17;
    state_ ^= state_ << 5;
    return static_cast<float>(state_) / 2147483648.0f - 1;
  }

 private:
  uint32_t state_;
};

float Sine(float phase) {
  static const auto table = [] {
    std::array<float, 2050> values{};
    for (size_t i = 0; i < values.size(); ++i) values[i] = static_cast<float>(std::sin(i / 2048.0 * 6.283185307179586));
    return values;
  }();
  const float at = phase * 2048;
  const int index = static_cast<int>(at);
  return table[index] + (table[index + 1] - table[index]) * (at - index);
}

// Rounds off the jump of a saw or square, which would sound harsh at this rate.
float Soft(float phase, float step) {
  if (phase < step) return phase / step * (2 - phase / step) - 1;
  if (phase > 1 - step) return (phase - 1) / step * ((phase - 1) / step + 2) + 1;
  return 0;
}

float Saw(float phase, float step) { return 2 * phase - 1 - Soft(phase, step); }

float Shape(Wave wave, float phase, float step) {
  switch (wave) {
    case Wave::Triangle:
      return 1 - 4 * std::abs(phase - 0.5f);
    case Wave::Square:
      return Saw(phase, step) - Saw(phase < 0.5f ? phase + 0.5f : phase - 0.5f, step);
    case Wave::Saw:
      return Saw(phase, step);
    default:
      return Sine(phase);
  }
}

// Lets pass what lies around a pitch that may move.
class Band {
 public:
  float Next(float in, float pitch, float narrow) {
    // Two steps a sample keep it steady up to high pitches.
    const float turn = 2 * std::sin(3.14159265f * std::min(pitch / kRate / 2, 0.16f));
    for (int step = 0; step < 2; ++step) {
      low_ += turn * band_;
      band_ += turn * (in - low_ - narrow * band_);
    }
    return band_;
  }

 private:
  float low_ = 0, band_ = 0;
};

// Loudness at `time` seconds into a note.
float Envelope(const Voice& voice, float time, float length) {
  const float fall = std::exp(-5 * std::max(time - voice.attack, 0.0f) / std::max(voice.decay, 0.001f));
  const float rise = time < voice.attack ? time / voice.attack : 1;
  const float over = voice.sustain > 0 ? std::max(time - length, 0.0f) / std::max(voice.release, 0.001f) : 0;
  return rise * (voice.sustain + (1 - voice.sustain) * fall) * std::max(1 - over, 0.0f);
}

float FullLength(const Voice& voice, const Note& note) {
  return voice.sustain > 0 ? note.length + voice.release : voice.attack + voice.decay;
}

void Play(const Voice& voice, const Note& note, Dice& dice, Samples& to) {
  const float late = voice.scatter > 0 ? (dice.Next() + 1) / 2 * voice.scatter : 0;
  const float strength = voice.scatter > 0 ? 0.7f + 0.3f * dice.Next() : 1;
  const auto first = static_cast<size_t>((note.start + late) * kRate);
  const auto count = static_cast<size_t>(FullLength(voice, note) * kRate);
  if (first + count > to.size()) to.resize(first + count);
  const float glide = std::log(note.to / note.from), full = std::max(note.length, 0.001f);
  std::vector<float> phases(voice.partials.size());
  Band band;
  for (size_t i = 0; i < count; ++i) {
    const float time = i / kRate;
    float pitch = note.from * (glide != 0 ? std::exp(glide * std::min(time / full, 1.0f)) : 1);
    if (voice.depth > 0) pitch *= 1 + voice.depth * Sine(std::fmod(time * voice.vibrato, 1.0f));
    float sum = 0;
    if (voice.wave == Wave::Noise) {
      sum = band.Next(dice.Next(), pitch, 0.7f);
    } else {
      for (size_t part = 0; part < phases.size(); ++part) {
        const float step = std::min(pitch * voice.partials[part].ratio / kRate, 0.49f);
        sum += voice.partials[part].strength * Shape(voice.wave, phases[part], step);
        phases[part] += step;
        if (phases[part] >= 1) phases[part] -= 1;
      }
    }
    to[first + i] += sum * strength * Envelope(voice, time, note.length);
  }
}

void Filter(const Voice& voice, Samples& samples) {
  if (!voice.bands.empty()) {
    Samples mouth(samples.size());
    for (float pitch : voice.bands) {
      Band band;
      for (size_t i = 0; i < samples.size(); ++i) mouth[i] += band.Next(samples[i], pitch, 0.15f) * 0.3f;
    }
    samples = std::move(mouth);
  }
  // Twice each, for a clear edge.
  for (int pass = 0; pass < 2; ++pass) {
    float below = 0, under = 0;
    const float low = 1 - std::exp(-6.2831853f * voice.low / kRate),
                high = 1 - std::exp(-6.2831853f * voice.high / kRate);
    for (float& sample : samples) {
      if (voice.low > 0) sample = below += low * (sample - below);
      if (voice.high > 0) sample -= under += high * (sample - under);
    }
  }
}

void Echo(const Score& score, Samples& samples) {
  const auto after = static_cast<size_t>(score.echo_after * kRate);
  if (after == 0 || score.echo_strength <= 0) return;
  const int times = static_cast<int>(std::log(kSilence) / std::log(score.echo_strength));
  samples.resize(samples.size() + after * times);
  for (size_t i = after; i < samples.size(); ++i) samples[i] += samples[i - after] * score.echo_strength;
}

// Cuts to the written length; in a loop what would be lost sounds on over the beginning.
void Fit(const Score& score, Samples& samples) {
  if (score.length <= 0) return;
  const auto length = static_cast<size_t>(score.length * kRate);
  if (score.loops)
    for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
  const size_t fade = score.loops ? 0 : std::min<size_t>(length, 200);
  for (size_t i = 0; i < fade; ++i) samples[length - 1 - i] *= static_cast<float>(i) / fade;
}

}  // namespace

std::vector<int16_t> MakeSound(const engine::ContentFile& recipe) {
  const Score score = ReadScore(recipe);
  Samples mix;
  for (size_t number = 0; number < score.voices.size(); ++number) {
    Samples own;
    Dice dice(static_cast<uint32_t>(number) + 1);
    for (const Note& note : score.notes)
      if (note.voice == static_cast<int>(number)) Play(score.voices[number], note, dice, own);
    Filter(score.voices[number], own);
    mix.resize(std::max(mix.size(), own.size()));
    for (size_t i = 0; i < own.size(); ++i) mix[i] += own[i] * score.voices[number].volume;
  }
  Echo(score, mix);
  Fit(score, mix);

  float peak = kLoudest;
  for (float sample : mix) peak = std::max(peak, std::abs(sample));
  std::vector<int16_t> samples(mix.size());
  for (size_t i = 0; i < mix.size(); ++i) samples[i] = static_cast<int16_t>(mix[i] * kLoudest / peak * 32767);
  return samples;
}

std::string ToBytes(const std::vector<int16_t>& samples) {
  std::string bytes;
  for (int16_t sample : samples) {
    bytes += static_cast<char>(sample & 0xff);
    bytes += static_cast<char>(sample >> 8);
  }
  return bytes;
}

}  // namespace pack
