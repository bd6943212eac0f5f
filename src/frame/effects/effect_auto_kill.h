#pragma once

#include "engine/component.h"

// Removes its effect after some seconds.
class EffectAutoKill : public engine::Component {
 public:
  float killDelay = 1;

  void AutoKill(float seconds);
  void AutoKill();  // the parent, at once

  void OnStart() override;
  void Fields(engine::Fields& f) override;
  void OnClipEvent(const std::string& name) override;
};
