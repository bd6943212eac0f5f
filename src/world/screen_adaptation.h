#pragma once

#include "engine/component.h"

// Gives the interface a wider reference size on tablets.
class ScreenAdaptation : public engine::Component {
 public:
  void OnCreate() override;
};
