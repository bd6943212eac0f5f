/*
 * Bounds the value before the cast, which is undefined out of range; NaN, unequal to itself, gives
 * 0.
 */
#include "net/whole.h"

#include <algorithm>
#include <limits>

int ToWhole(double value) {
  if (value != value) return 0;
  return static_cast<int>(std::clamp<double>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
