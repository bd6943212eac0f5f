/*
 * Draws numbers from one shared generator, which starts with seed 1 until Seed is called.
 */
#include "engine/random.h"

namespace engine {

std::mt19937& Random::Source() {
  static std::mt19937 source(1);
  return source;
}

void Random::Seed(uint32_t seed) { Source().seed(seed); }

int Random::Int(int from, int below) {
  if (below <= from) return from;
  return from + static_cast<int>(Source()() % (static_cast<uint32_t>(below) - static_cast<uint32_t>(from)));
}

float Random::Float(float from, float to) {
  // Twenty-four bits fit a float exactly; the highest draw divides to 1.
  return from + (to - from) * (static_cast<float>(Source()() >> 8) / static_cast<float>((1u << 24) - 1));
}

}  // namespace engine
