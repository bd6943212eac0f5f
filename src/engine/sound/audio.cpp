/*
 * Keeps the list of sounds that are under way and works out how loud and from which side each is
 * heard. No sound is produced here: Voices describes the present state, and Ended takes a voice
 * off the list by its number. Sources add and remove their own entries, and all of them share one
 * Mixer.
 */
#include "engine/sound/audio.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/world.h"

namespace engine {

ENGINE_COMPONENT(AudioSource);
ENGINE_COMPONENT(AudioListener);

namespace {

constexpr float kReach = 20;  // metres, of a sound without a source of its own

struct Sound {
  uint64_t number;
  Ref<AudioSource> source;
  double since;
};

struct State {
  std::vector<Sound> sounds;
  std::vector<Ref<AudioListener>> listeners;
  uint64_t numbers = 0;
  float volume = 1;
};

State& Mixer() {
  static auto& state = *new State;  // usable until the very end of the process
  return state;
}

bool Lasts(const Sound& sound) {
  if (!sound.source) return false;
  if (sound.source->Loop()) return true;
  // Pitch shortens the time: a clip of 3 seconds at pitch 2 lasts 1.5. The clip is there, because
  // Play adds no sound without one and SetClip stops the sound before a change.
  return (Time::Real() - sound.since) * sound.source->Pitch() < sound.source->Clip()->Length();
}

}  // namespace

void AudioSource::Play() {
  // A source has one sound at most. The next line also clears finished sounds of others, so the
  // list does not keep growing.
  Stop();
  std::erase_if(Mixer().sounds, [](const Sound& sound) { return !Lasts(sound); });
  if (clip_ && ActiveInScene()) Mixer().sounds.push_back({++Mixer().numbers, this, Time::Real()});
}

void AudioSource::Stop() {
  std::erase_if(Mixer().sounds, [this](const Sound& sound) { return sound.source.Get() == this; });
}

bool AudioSource::Playing() const {
  return std::any_of(Mixer().sounds.begin(), Mixer().sounds.end(),
                     [this](const Sound& sound) { return sound.source.Get() == this && Lasts(sound); });
}

void AudioSource::SetClip(const Asset<AudioClip>& clip) {
  if (clip_ != clip) Stop();
  clip_ = clip;
}

void AudioSource::OnEnable() {
  if (play_on_create_) Play();
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::Fields(engine::Fields& f) {
  f("clip", clip_);
  f("loop", loop_);
  f("volume", volume_);
  f("pitch", pitch_);
  f("distance", distance_);
  f("spatial", spatial_);
  f("playOnCreate", play_on_create_);
  f("ignoreListenerVolume", ignore_listener_volume_);
}

void AudioListener::OnEnable() { Mixer().listeners.emplace_back(this); }

void AudioListener::OnDisable() { std::erase(Mixer().listeners, Ref<AudioListener>(this)); }

void Audio::SetVolume(float volume) { Mixer().volume = volume; }

void Audio::PlayAt(const Asset<AudioClip>& clip, Vec3 position, float volume) {
  if (!clip) return;
  Ref<Object> object = NewObject("Sound");
  object->SetPosition(position);
  Ref<AudioSource> source = object->Add<AudioSource>();
  source->SetDistance(kReach);
  source->SetSpatial(1);
  source->SetVolume(volume);
  source->SetClip(clip);
  source->Play();
  // The object exists for this one sound and goes after the clip's length.
  Destroy(object, clip->Length());
}

void Audio::Ended(uint64_t voice) {
  std::erase_if(Mixer().sounds, [voice](const Sound& sound) { return sound.number == voice; });
}

std::vector<Voice> Audio::Voices() {
  // The listener that was enabled first is the one that hears.
  const Ref<Object> ears = Mixer().listeners.empty() ? nullptr : Mixer().listeners.front()->object();
  std::vector<Voice> voices;
  for (const Sound& sound : Mixer().sounds) {
    if (!Lasts(sound)) continue;
    const AudioSource& source = *sound.source;
    Voice& voice = voices.emplace_back(
        Voice{sound.number, source.clip_, sound.since, source.loop_, source.pitch_, source.volume_, 0});
    if (!source.ignore_listener_volume_) voice.volume *= Mixer().volume;
    // Without a listener there is no distance or side: the volume stays as it is and the pan in
    // the middle.
    if (!ears) continue;
    const Vec3 way = source.object()->Position() - ears->Position();
    const float distance = glm::length(way);
    const float near = glm::clamp(1 - distance / source.distance_, 0.f, 1.f);
    // `spatial_` blends between no fading and full fading. At distance 5 of 20 `near` is 0.75;
    // with spatial 0.5 the factor is 0.875.
    voice.volume *= glm::mix(1.f, near, source.spatial_);
    // A sound right at the ears has no direction, and dividing by its distance would fail.
    if (distance > 0) voice.pan = glm::dot(way / distance, ears->Right()) * source.spatial_;
  }
  return voices;
}

}  // namespace engine
