#pragma once

#include <cstdint>
#include <random>

namespace engine {

// The one source of chance: a run with the same seed draws the same numbers.
class Random {
 public:
  static void Seed(uint32_t seed);
  static int Int(int from, int below);       // `from` when the range is empty
  static float Float(float from, float to);  // both ends included
  static std::mt19937& Source();
};

}  // namespace engine
