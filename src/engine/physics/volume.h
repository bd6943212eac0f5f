#pragma once

#include <optional>

#include "engine/math.h"

namespace engine {

// The room that a collider takes in the world: a turned box, or all points within `radius` of a line. A ball's line
// has no length.
struct Volume {
  enum class Kind : uint8_t { None, Box, Round };
  Kind kind = Kind::None;
  Vec3 center{0};
  Vec3 axes[3]{kRight, kUp, kForward};  // of a box
  Vec3 half{0};                         // of a box, along its axes
  Vec3 line{0};                         // from the centre to one end of the line
  float radius = 0;

  static Volume Box(Vec3 center, Quat rotation, Vec3 size);
  static Volume Ball(Vec3 center, float radius);
  static Volume Capsule(Vec3 center, float radius, float height);  // upright

  Bounds Around() const;
  bool Contains(Vec3 point) const;
  Vec3 ToBox(Vec3 way) const { return {glm::dot(way, axes[0]), glm::dot(way, axes[1]), glm::dot(way, axes[2])}; }
  Vec3 FromBox(Vec3 way) const { return axes[0] * way.x + axes[1] * way.y + axes[2] * way.z; }
};

// Where something that moves along a way meets a volume.
struct Stop {
  float share;  // of the way, 0 to 1
  Vec3 normal;  // away from the volume that is met
};

// A point's way into the volume; nothing when it starts inside.
std::optional<Stop> Enter(const Volume& volume, Vec3 from, Vec3 way);

// The room between two volumes, and the direction that leads from `b` to `a`. Below 0: how deep they overlap, and the
// shortest way out.
struct Gap {
  float distance;
  Vec3 normal;
};
Gap Between(const Volume& a, const Volume& b);

// How far `moving` comes along its way until only `distance` is left to `still`. Nothing when it passes, or leaves.
std::optional<Stop> Sweep(Volume moving, Vec3 way, const Volume& still, float distance);

}  // namespace engine
