#pragma once

#include "engine/names.h"

class Body;

// Lets an object drop straight down to what lies below it, once somebody makes its body non-kinematic.
class CheckGravity : public Component {
 public:
  Vec3 lastPos{0};  // keeps x and z of this while it falls

  void OnCreate() override;
  void OnFrame() override;
  void Fields(engine::Fields& f) override { f("lastPos", lastPos); }

 private:
  Ref<Body> body_;
  float last_y_ = 0;
  float time_ = 0;  // seconds since it was let go
};
