#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace engine {

// Lets an object fall and glide until its colliders meet something solid, and makes solid contacts known to both
// sides. It never turns the object, and bodies don't push each other.
class Body final : public Component {
 public:
  void Fields(engine::Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  bool Kinematic() const { return kinematic_; }
  void SetKinematic(bool kinematic) { kinematic_ = kinematic; }  // true: moved by code alone
  bool Gravity() const { return gravity_; }
  void SetGravity(bool gravity) { gravity_ = gravity; }
  Vec3 Velocity() const { return velocity_; }
  void SetVelocity(Vec3 velocity) { velocity_ = velocity; }
  float Mass() const { return mass_; }
  void SetMass(float mass) { mass_ = mass; }
  void FreezePosition(bool x, bool y, bool z) { free_ = {!x, !y, !z}; }  // along the axes of the world

  void FreezeRotation(bool /*frozen*/ = true) {}  // always so

  static void StepAll(float seconds);

 private:
  void Step(float seconds);

  bool kinematic_ = false, gravity_ = true;
  float mass_ = 1;
  Vec3 velocity_{0};
  Vec3 free_{1};
};

}  // namespace engine
