#pragma once

#include <optional>
#include <vector>

#include "engine/layers.h"
#include "engine/physics/capsule_mover.h"
#include "engine/physics/collider.h"

namespace engine {

struct Hit {
  Ref<Collider> collider;
  Ref<Object> object;
  Vec3 point{0};
  Vec3 normal{0};
  float distance = 0;
};

// Questions about the colliders of the scene, triggers and movers included. Answers hold for where things are now.
struct Physics {
  // The nearest hit. A collider that contains the start is not reported. The length may be infinite.
  static std::optional<Hit> RayCast(Vec3 from, Vec3 direction, float length, LayerMask layers = kAllLayers);
  static std::optional<Hit> LineCast(Vec3 from, Vec3 to, LayerMask layers = kAllLayers);
  // In the order in which the colliders appeared.
  static std::vector<Ref<Collider>> OverlapSphere(Vec3 center, float radius, LayerMask layers = kAllLayers);

  // Colliders on two layers that ignore each other neither stop nor notice each other; casts hit both. From the start
  // "Point" ignores every layer.
  static bool LayersMeet(int a, int b) { return MeetingLayers(a) >> b & 1; }
  static LayerMask MeetingLayers(int layer);
};

void StepPhysics();  // tells who enters and leaves triggers; once a fixed step

}  // namespace engine
