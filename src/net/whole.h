#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

// Whole numbers of the server in sums: one too large becomes the largest there is.
constexpr int Bounded(int64_t value) {
  return static_cast<int>(std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
constexpr int Plus(int a, int b) { return Bounded(int64_t{a} + b); }
constexpr int Minus(int a, int b) { return Bounded(int64_t{a} - b); }
constexpr int Times(int a, int b) { return Bounded(int64_t{a} * b); }

// Without the fraction, and bounded as well.
int ToWhole(double value);
