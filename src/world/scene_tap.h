#pragma once

#include "engine/math.h"

// A tap on the scene: one finger, that goes down and up again in one place and not on the interface. Drags and two
// fingers that zoom are none.
class SceneTap {
 public:
  bool Done();  // in this frame; to be asked once in each

 private:
  bool pressed_ = false;
  engine::Vec2 place_{0};
};
