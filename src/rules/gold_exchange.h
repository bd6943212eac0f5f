#pragma once

#include <algorithm>

// Cash is turned into gold on a map with all its stars.
inline constexpr int kStarsToExchange = 5;

// Whole pieces of gold for the cash, at most a million at a time. Divided in single precision, as the pages show it.
inline int GoldFor(double cash, int price) {
  return price > 0 ? static_cast<int>(std::clamp(static_cast<float>(cash) / static_cast<float>(price), 0.0f, 1e6f)) : 0;
}
