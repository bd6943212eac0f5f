#pragma once

#include "engine/math.h"
#include "engine/names.h"

// How thick the water looks to a camera below its surface. Off while the camera is above.
class UnderWaterFog final : public Component {
 public:
  engine::Color fogColor{0.1f, 0.4f, 0.5f, 0};  // its alpha is how much the fog hides
  float height = 0;                             // metres, of the surface

  void Fields(engine::Fields& f) override {
    f("fogColor", fogColor);
    f("height", height);
  }
};
