#pragma once

#include <optional>
#include <vector>

#include "engine/math.h"

namespace engine {

// The mouse with its left button, or a finger, in this frame. At most one of down and up is true.
struct PointerNow {
  static constexpr int kMouse = -1;
  int finger = kMouse;
  Vec2 position{0};
  bool down = false, held = false, up = false;
  bool canceled = false;  // up, but not by the player's will
};

std::vector<PointerNow> PointersNow();       // the mouse only while no finger stands in for it
std::optional<PointerNow> PrimaryPointer();  // the mouse or the finger that stands in for it; empty before any input

}  // namespace engine
