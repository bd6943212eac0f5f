/*
 * Undoes Placing::Out by Cramer's rule, as the two axes may be skewed or scaled.
 */
#include "engine/ui/placing.h"

#include <cmath>

namespace engine {

Vec2 Placing::In(Vec2 outer) const {
  const float turn = right.x * up.y - right.y * up.x;
  // Axes on one line have no inverse.
  if (std::abs(turn) < 1e-9f) return Vec2(1e9f);
  const Vec2 way = outer - origin;
  return Vec2(way.x * up.y - way.y * up.x, way.y * right.x - way.x * right.y) / turn;
}

}  // namespace engine
