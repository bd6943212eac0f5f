#pragma once

#include <vector>

#include "engine/physics/collider.h"

namespace engine {

// An upright capsule that walks: it slides along what stands in its way, climbs low steps and stays on the floor.
// Movers pass through each other, so that a crowd on one path never jams. Casts hit them, triggers notice them.
class CapsuleMover final : public Collider {
 public:
  void Fields(engine::Fields& f) override;
  void OnEnable() override;

  void SetShape(Vec3 center, float radius, float height);  // height: from end to end
  void SetStep(float step) { step_ = step; }               // how high it climbs without a ramp
  void SetSlope(float degrees) { slope_ = degrees; }       // steeper ground is a wall
  Vec3 Center() const { return center_; }
  float Height() const { return height_; }

  // Sideways first, then up or down. A solid around its middle does not hold it: it walks out.
  void Move(Vec3 delta);
  // Whether the last Move went down and met ground. A Move by nothing changes nothing.
  bool Grounded() const { return grounded_; }

  Volume WorldVolume() const override;

 private:
  struct Walk;  // one Move on its way

  void LookAround(const Volume& body, Vec3 delta);

  Vec3 center_{0};
  float radius_ = 0.5f, height_ = 2, step_ = 0.3f, slope_ = 45;
  bool grounded_ = false;

  struct Solid {
    Bounds bounds;
    int number = 0;
    float flatness = 0;  // cosine of the angle between the flattest side of a box and the floor; 0 for round things
  };
  // What stands around it, good while it stays in `known_` and nothing changes there.
  std::vector<Solid> near_;
  Bounds known_;
  uint64_t known_since_ = 0;
};

}  // namespace engine
