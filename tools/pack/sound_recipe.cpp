/*
 * Renders a recipe into 16-bit samples. MakeSound reads the score and gives each voice a thread:
 * PlayAll picks the voice's notes, Play adds them into one buffer, and Filter and the volume then
 * shape the whole voice. The sum of the voices passes through Echo, Room and Fit in that order, so
 * the walls answer the echoes too and the cut comes after the tails. Each voice has its own Dice
 * and only reads the score, so the timing of the threads does not change the result.
 */
#include "tools/pack/sound_recipe.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <future>
#include <optional>

#include "engine/sound/audio_clip.h"
#include "tools/pack/score.h"

namespace pack {

namespace {

using Samples = std::vector<float>;
constexpr float kRate = engine::AudioClip::kRate;
constexpr float kSilence = 0.004f;  // an echo below this is over
constexpr float kLoudest = 0.89f;
constexpr int kFaded = 16;  // a sample, at the end

// Always the same numbers, so that the same recipe makes the same file.
class Dice {
 public:
  // Zero would stay zero through the shifts of Next; the + 1 gives seed 0 the state 1.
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
  // Shared by the threads of the voices; C++ lets one of them fill it while others wait. Phases
  // run from 0 to 1, and even 1 itself reads entries 2048 and 2049.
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
  // `step` is the phase covered in one sample, so only the samples next to the jump are bent. At
  // phase 0 this gives -1 and Saw becomes -1 + 1 = 0, the middle of the jump. Steps must stay
  // below 0.5, or both zones would overlap.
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
      // Two saws half a turn apart: at phase 0.25 this is -0.5 - 0.5 = -1, at 0.75 it is 0.5 + 0.5
      // = 1.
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

// A plucked string: a short noise that runs round and round and loses its edges.
class String {
 public:
  // One round must last kRate / pitch samples. The averaging in Next takes half a sample, the line
  // takes the whole ones, and `rest` is left to the all-pass filter there: a rest of 0.25 gives a
  // tuning of 0.75 / 1.25 = 0.6.
  String(float pitch, Dice& dice) : line_(static_cast<size_t>(kRate / pitch - 0.5f)) {
    const float rest = kRate / pitch - 0.5f - static_cast<float>(line_.size());
    tuning_ = (1 - rest) / (1 + rest);
    const auto length = static_cast<float>(line_.size());
    float soft = 0, sum = 0, power = 0;
    for (float& sample : line_) sum += sample = soft += 0.4f * (dice.Next() - soft);
    for (float& sample : line_) {
      sample -= sum / length;  // what lies off the middle would never fade
      power += sample * sample;
    }
    // Gives strings of different pitch the same power at the start; the tiny addend keeps a line
    // of zeros from dividing by zero.
    for (float& sample : line_) sample *= 0.5f / std::sqrt(power / length + 1e-6f);
  }
  float Next() {
    const float out = line_[at_];
    const float next = (out + last_) / 2;
    last_ = out;
    const float tuned = tuning_ * (next - tuned_) + before_;  // late by the part of a sample that the line lacks
    before_ = next;
    tuned_ = line_[at_] = tuned;
    at_ = at_ + 1 == line_.size() ? 0 : at_ + 1;
    return out;
  }

 private:
  std::vector<float> line_;
  size_t at_ = 0;
  float tuning_, last_ = 0, before_ = 0, tuned_ = 0;
};

// Loudness at `time` seconds into a note, of which so much is left to fall.
float Envelope(const Voice& voice, float time, float length, float fall) {
  const float rise = time < voice.attack ? time / voice.attack : 1;
  const float over = voice.sustain > 0 ? std::max(time - length, 0.0f) / std::max(voice.release, 0.001f) : 0;
  // The decay falls towards `sustain`: with sustain 0.5 and fall 0.2 the middle factor is 0.5 +
  // 0.5 * 0.2 = 0.6.
  return rise * (voice.sustain + (1 - voice.sustain) * fall) * std::max(1 - over, 0.0f);
}

float FullLength(const Voice& voice, const Note& note) {
  // Play lets `fall` sink to exp(-5), about 0.007, in `decay` seconds, so a note without sustain
  // can end there. PlayAll sizes its buffer by this length.
  return voice.sustain > 0 ? note.length + voice.release : voice.attack + voice.decay;
}

// What is struck or plucked loses its high tones first.
std::vector<float> Fading(const Voice& voice) {
  // One factor a sample for each partial, in their order. Within `decay`, a partial of ratio 2
  // sinks to exp(-1.5), about 0.22, on top of the envelope.
  std::vector<float> fading;
  for (const Partial& partial : voice.partials)
    fading.push_back(voice.sustain > 0 || partial.ratio <= 1
                         ? 1
                         : std::exp(-1.5f * (partial.ratio - 1) / std::max(voice.decay, 0.01f) / kRate));
  return fading;
}

// Adds to what is there, so notes may overlap. The order of the dice throws is part of the sound:
// one more throw changes what follows in this voice.
void Play(const Voice& voice, const Note& note, Dice& dice, Samples& to) {
  const float late = voice.scatter > 0 ? (dice.Next() + 1) / 2 * voice.scatter : 0;
  const float softest = 1 - std::min(12 * voice.scatter, 0.6f);
  const float strength = note.strength * (1 - (1 - softest) * (dice.Next() + 1) / 2);
  const auto first = static_cast<size_t>((note.start + late) * kRate);
  const auto count = static_cast<size_t>(FullLength(voice, note) * kRate);
  // The logarithm makes the pitch glide by equal ratios: from 220 to 880 Hz it passes 440 halfway.
  // Both pitches must be above 0.
  const float glide = std::log(note.to / note.from), full = std::max(note.length, 0.001f);
  std::vector<float> phases(voice.partials.size()), strengths;
  for (const Partial& partial : voice.partials) strengths.push_back(partial.strength);
  const std::vector<float> fading = Fading(voice);
  std::optional<String> string;
  // A string keeps the pitch it was plucked with; glide and vibrato do not reach it.
  if (voice.wave == Wave::String) string.emplace(note.from, dice);
  Band band;
  const float falling = std::exp(-5 / std::max(voice.decay, 0.001f) / kRate);
  float fall = 1;
  for (size_t i = 0; i < count; ++i) {
    const float time = i / kRate;
    if (time > voice.attack) fall *= falling;
    float pitch = note.from * (glide != 0 ? std::exp(glide * std::min(time / full, 1.0f)) : 1);
    if (voice.depth > 0) pitch *= 1 + voice.depth * Sine(std::fmod(time * voice.vibrato, 1.0f));
    float sum = 0;
    if (voice.wave == Wave::Noise) {
      sum = band.Next(dice.Next(), pitch, 0.7f);
    } else if (string) {
      sum = string->Next();
    } else {
      for (size_t part = 0; part < phases.size(); ++part) {
        // The cap keeps the zones of Soft apart and lets one subtraction below bring the phase
        // back under 1.
        const float step = std::min(pitch * voice.partials[part].ratio / kRate, 0.49f);
        sum += strengths[part] * Shape(voice.wave, phases[part], step);
        strengths[part] *= fading[part];
        phases[part] += step;
        if (phases[part] >= 1) phases[part] -= 1;
      }
    }
    to[first + i] += sum * strength * Envelope(voice, time, note.length, fall);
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

Samples PlayAll(const Score& score, size_t number) {
  const Voice& voice = score.voices[number];
  std::vector<Note> notes;
  std::ranges::copy_if(score.notes, std::back_inserter(notes),
                       [&](const Note& note) { return note.voice == static_cast<int>(number); });
  float end = 0;
  for (const Note& note : notes) end = std::max(end, note.start + voice.scatter + FullLength(voice, note));
  Samples samples(static_cast<size_t>(end * kRate) + 2);
  Dice dice(static_cast<uint32_t>(number) + 1);
  for (const Note& note : notes) Play(voice, note, dice, samples);
  Filter(voice, samples);
  for (float& sample : samples) sample *= voice.volume;
  return samples;
}

void Echo(const Score& score, Samples& samples) {
  const auto after = static_cast<size_t>(score.echo_after * kRate);
  if (after == 0 || score.echo_strength <= 0) return;
  // How often the echo returns before it drops below kSilence: at strength 0.5 it is 5.52 / 0.69,
  // about 7.97, so 7 times.
  const int times = static_cast<int>(std::log(kSilence) / std::log(score.echo_strength));
  samples.resize(samples.size() + after * times);
  // Runs forward in place, so the sample read already holds its own echoes and one pass makes the
  // whole row.
  for (size_t i = after; i < samples.size(); ++i) samples[i] += samples[i - after] * score.echo_strength;
}

// The walls around: many echoes, each a little duller, too close to be told apart.
void Room(const Score& score, Samples& samples) {
  if (score.room <= 0 || score.room_strength <= 0) return;
  samples.resize(samples.size() + static_cast<size_t>(score.room * kRate));
  Samples walls(samples.size());
  for (const float way : {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0533f, 0.0617f}) {  // seconds
    Samples line(static_cast<size_t>(way * kRate));
    // Leaves 0.001 after `room` seconds: with a room of 0.297 the first line keeps about 0.5 a
    // round, and ten rounds make 0.001.
    const float kept = std::pow(0.001f, way / score.room);
    float dull = 0;
    for (size_t i = 0, at = 0; i < samples.size(); ++i, at = at + 1 == line.size() ? 0 : at + 1) {
      dull += 0.6f * (line[at] - dull);
      walls[i] += line[at] / 5;
      line[at] = samples[i] + dull * kept;
    }
  }
  for (const float way : {0.0051f, 0.0017f}) {  // blurs them
    Samples line(static_cast<size_t>(way * kRate));
    // An all-pass filter: it smears the echoes in time but leaves each pitch as loud as it was.
    for (size_t i = 0, at = 0; i < walls.size(); ++i, at = at + 1 == line.size() ? 0 : at + 1) {
      const float late = line[at], in = walls[i] + 0.7f * late;
      line[at] = in;
      walls[i] = late - 0.7f * in;
    }
  }
  for (size_t i = 0; i < samples.size(); ++i) samples[i] += walls[i] * score.room_strength;
}

// Cuts to the written length; in a loop what would be lost sounds on over the beginning.
void Fit(const Score& score, Samples& samples) {
  if (score.length <= 0) return;
  const auto length = static_cast<size_t>(score.length * kRate);
  // With a length of 1000 samples, sample 2300 is added to sample 300.
  if (score.loops)
    for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
  // The last samples sink to 0 to avoid a click; a loop must meet its beginning at full loudness.
  const size_t fade = score.loops ? 0 : std::min<size_t>(length, 200);
  for (size_t i = 0; i < fade; ++i) samples[length - 1 - i] *= static_cast<float>(i) / fade;
}

}  // namespace

std::vector<int16_t> MakeSound(const engine::ContentFile& recipe) {
  const Score score = ReadScore(recipe);
  // Declared after `score`: should one voice throw, the futures still wait for their threads
  // before `score` goes away.
  std::vector<std::future<Samples>> voices;  // side by side: music has many
  for (size_t number = 0; number < score.voices.size(); ++number)
    voices.push_back(std::async(std::launch::async, [&score, number] { return PlayAll(score, number); }));
  Samples mix;
  for (std::future<Samples>& voice : voices) {
    const Samples own = voice.get();
    mix.resize(std::max(mix.size(), own.size()));
    for (size_t i = 0; i < own.size(); ++i) mix[i] += own[i];
  }
  Echo(score, mix);
  Room(score, mix);
  Fit(score, mix);

  // Starts at kLoudest, so a quiet mix stays as it is and only a louder one is scaled down: a peak
  // of 1.78 halves everything. No sample then exceeds 0.89 * 32767, which fits 16 bits.
  float peak = kLoudest;
  for (float sample : mix) peak = std::max(peak, std::abs(sample));
  std::vector<int16_t> samples(mix.size());
  for (size_t i = 0; i < mix.size(); ++i) samples[i] = static_cast<int16_t>(mix[i] * kLoudest / peak * 32767);
  // base() points just behind the last sample louder than kFaded; when there is none, the whole
  // sound is erased.
  const auto heard = std::find_if(samples.rbegin(), samples.rend(), [](int16_t one) { return std::abs(one) > kFaded; });
  if (score.length <= 0) samples.erase(heard.base(), samples.end());
  return samples;
}

std::string ToBytes(const std::vector<int16_t>& samples) {
  std::string bytes;
  for (int16_t sample : samples) {
    // Low byte first: 258 becomes 2, 1.
    bytes += static_cast<char>(sample & 0xff);
    bytes += static_cast<char>(sample >> 8);
  }
  return bytes;
}

}  // namespace pack
