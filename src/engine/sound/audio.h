#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/component.h"
#include "engine/math.h"
#include "engine/sound/audio_clip.h"

namespace engine {

// A sound that plays at present, as the listener hears it. Whoever has loudspeakers plays these.
struct Voice {
  uint64_t number = 0;  // of this playing; another one once the sound is started anew
  Asset<AudioClip> clip;
  double since = 0;  // Time::Real() when it started
  bool loop = false;
  float pitch = 1;
  float volume = 1;  // 0 to 1, with distance and the listener's volume
  float pan = 0;     // -1 left, 1 right
};

// Plays one clip. Ends by itself after the clip's length, and when its object is hidden. Playing no clip is silence,
// not a mistake.
class AudioSource : public Component {
 public:
  void Play();  // from the start
  void Stop();
  bool Playing() const;

  const Asset<AudioClip>& Clip() const { return clip_; }
  void SetClip(const Asset<AudioClip>& clip);  // another one ends the old one's sound
  bool Loop() const { return loop_; }
  void SetLoop(bool loop) { loop_ = loop; }
  float Volume() const { return volume_; }
  void SetVolume(float volume) { volume_ = volume; }
  float Pitch() const { return pitch_; }
  void SetDistance(float distance) { distance_ = distance; }
  void SetSpatial(float spatial) { spatial_ = spatial; }
  void SetPlayOnCreate(bool play) { play_on_create_ = play; }
  void SetIgnoreListenerVolume(bool ignore) { ignore_listener_volume_ = ignore; }

  void OnEnable() override;
  void OnDisable() override;
  void Fields(engine::Fields& f) override;

 private:
  friend struct Audio;
  Asset<AudioClip> clip_;
  bool loop_ = false;
  float volume_ = 1;
  float pitch_ = 1;
  float distance_ = 500;  // from which on nothing is heard, when spatial
  float spatial_ = 0;     // 0: the same everywhere, 1: by its place
  bool play_on_create_ = false;
  bool ignore_listener_volume_ = false;
};

// Where the player's ears are; the first active one counts.
class AudioListener : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};

struct Audio {
  static void SetVolume(float volume);  // scales every source but those that ignore it
  static void PlayAt(const Asset<AudioClip>& clip, Vec3 position, float volume = 1);
  static std::vector<Voice> Voices();
  static void Ended(uint64_t voice);  // it has been heard to its end, whatever the game's clock says
};

}  // namespace engine
