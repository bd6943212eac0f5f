#pragma once

#include <algorithm>

#include "rules/stars.h"

inline constexpr int kStarsToExchange = kStarsOfMap;  // cash into gold, on a map that has them all

// Whole pieces of gold for the cash, at most a million at a time. Divided in single precision, as the pages show it.
inline int GoldFor(double cash, int price) {
  return price > 0 ? static_cast<int>(std::clamp(static_cast<float>(cash) / static_cast<float>(price), 0.0f, 1e6f)) : 0;
}
