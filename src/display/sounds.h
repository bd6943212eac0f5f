#pragma once

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include <map>
#include <vector>

#include "engine/sound/audio.h"

namespace display {

// Lets the loudspeakers play what the engine's listener hears. Without any it is silent.
class Sounds {
 public:
  Sounds();
  ~Sounds();
  Sounds(const Sounds&) = delete;
  Sounds& operator=(const Sounds&) = delete;
  void Play(bool silently = false);  // as the voices are now

 private:
  struct Sound {
    engine::Asset<engine::AudioClip> clip;  // kept, so that its address stays its own
    std::vector<int16_t> samples;           // left and right by turns
    Mix_Chunk* chunk = nullptr;
  };
  struct Playing {
    uint64_t voice = 0;  // 0: the channel is free
    bool heard = false;
    const engine::AudioClip* clip = nullptr;
    double since = 0;
    float volume = 0;
  };
  bool AddsNothing(const engine::Voice& voice) const;
  Mix_Chunk* Find(const engine::Voice& voice);

  bool open_ = false;
  std::vector<Playing> channels_;
  std::map<std::pair<const engine::AudioClip*, int>, Sound> known_;  // by clip and pitch in hundredths
};

}  // namespace display
