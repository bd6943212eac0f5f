#pragma once

#include "engine/math.h"

namespace engine {

// How one flat space stands in another: turned, scaled and moved.
struct Placing {
  Vec2 origin{0}, right{1, 0}, up{0, 1};
  Vec2 Out(Vec2 inner) const { return origin + right * inner.x + up * inner.y; }
  Vec2 In(Vec2 outer) const;  // far away for something that is seen edge-on
};

}  // namespace engine
