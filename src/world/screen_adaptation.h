#pragma once

#include "engine/component.h"

// Gives the interface a wider reference size while the window has a tablet's shape.
class ScreenAdaptation : public engine::Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
};
