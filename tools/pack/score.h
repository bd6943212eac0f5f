#pragma once

#include <string>
#include <vector>

#include "engine/assets/content_text.h"

namespace pack {

enum class Wave { Sine, Triangle, Square, Saw, Noise, String };

struct Partial {
  float ratio, strength;
};

struct Voice {
  std::string name;
  Wave wave = Wave::Sine;
  float attack = 0.002f, decay = 0.2f, release = 0.05f;  // seconds
  float sustain = 0;  // 0: each note rings out by itself, however short it is written
  float volume = 0.5f;
  float low = 0, high = 0;       // lets pass only what is below, above; 0: everything
  float vibrato = 0, depth = 0;  // Hz, share of the pitch
  float scatter = 0;             // each note begins up to this many seconds late, and a little louder or softer
  std::vector<Partial> partials{{1, 1}};
  std::vector<float> bands;  // lets pass only what is around these, as a mouth does
};

struct Note {
  int voice;
  float start, length;  // seconds
  float from, to;       // Hz
  float strength;
};

// A recipe, read.
struct Score {
  std::vector<Voice> voices;
  std::vector<Note> notes;
  float length = 0;  // 0: until everything has faded
  bool loops = false;
  float echo_after = 0, echo_strength = 0;
  float room = 0, room_strength = 0;  // seconds until it is quiet again
};

Score ReadScore(const engine::ContentFile& recipe);

}  // namespace pack
