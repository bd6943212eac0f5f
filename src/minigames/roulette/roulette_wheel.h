#pragma once

#include "engine/names.h"

// The wheel. Its face turns all the time; a ball that is thrown into it comes to rest at a number.
class RouletteWheel final : public Component {
 public:
  void OnCreate() override;
  void OnFixedStep() override;
  void Throw(int number);           // lies still after 11 seconds, and stays until the next throw
  static float TurnOf(int number);  // degrees by which the ball's place is turned

 private:
  Ref<Object> face_, holder_;
};
