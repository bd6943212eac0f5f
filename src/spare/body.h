#pragma once

#include "engine/names.h"

// Lets an object fall until one of its colliders meets something solid.
class Body final : public Component {
 public:
  bool Kinematic() const { return kinematic_; }  // moved by code alone
  void SetKinematic(bool kinematic);

  void OnFixedStep() override;

 private:
  bool kinematic_ = false;
  float speed_ = 0;  // metres a second, downwards
};
