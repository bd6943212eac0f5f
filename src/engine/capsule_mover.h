#pragma once

#include <vector>

#include "engine/collider.h"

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
  float Radius() const { return radius_; }
  float Height() const { return height_; }

  // Sideways first, then up or down. A collider in whose middle it stands does not hold it.
  void Move(Vec3 delta);
  // Whether the last Move went down and met ground. A Move by nothing changes nothing.
  bool Grounded() const { return grounded_; }

  Volume WorldVolume() const override;

 private:
  bool IsGround(int solid, const Volume& body, float feet) const;
  Vec3 GoSideways(Volume& body, Vec3 way, float feet) const;
  float GroundBelow(const Volume& body, float feet, float lowest) const;
  void LookAround(const Bounds& path);

  Vec3 center_{0};
  float radius_ = 0.5f, height_ = 2, step_ = 0.3f, slope_ = 45;
  bool grounded_ = false;

  std::vector<int> near_;  // colliders around it, good while it stays in `known_` and nothing there changes
  Bounds known_;
  uint64_t known_since_ = 0;
};

}  // namespace engine
