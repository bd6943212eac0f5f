/*
 * Moves an upright capsule through the solids around it: sideways with sliding first, then up, or
 * down onto the ground. Walk holds the state of a single Move and works on a copy of the body, so
 * the object is placed once, at the end. Its steps sort the solids into floor, ramp and wall, and
 * take them from a memory that LookAround must bring up to date before the first step.
 */
#include "engine/physics/capsule_mover.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/fields.h"
#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"

namespace engine {

ENGINE_COMPONENT(CapsuleMover);

namespace {

constexpr float kSkin = 0.005f;   // left between a mover and a wall
constexpr float kSame = 1e-4f;    // heights closer than this are one
constexpr float kLookAhead = 1;   // metres around a mover that it remembers
constexpr float kCarries = 0.5f;  // upward part of a normal below which a surface carries nobody

// How far sideways the middle line of an upright body is from a box that stands straight, squared.
float Beside(const Volume& body, const Volume& box) {
  const Vec3 way = body.center - box.center;
  const Vec3 apart = glm::max(glm::abs(box.ToBox({way.x, 0, way.z})) - box.half, Vec3(0));
  return glm::dot(apart, apart);
}

// True for an object with itself, its ancestors and its descendants, but not for siblings under
// one parent.
bool SameTree(Ref<Object> a, Ref<Object> b) {
  for (Ref<Object> above = a; above; above = above->Parent())
    if (above == b) return true;
  for (Ref<Object> above = b; above; above = above->Parent())
    if (above == a) return true;
  return false;
}

float Flatness(const Volume& volume) {
  if (volume.kind != Volume::Kind::Box) return 0;
  // The axis nearest to the vertical decides: an upright box gives 1, one tipped by 30 degrees
  // about 0.87.
  return std::max({std::abs(volume.axes[0].y), std::abs(volume.axes[1].y), std::abs(volume.axes[2].y)});
}

}  // namespace

// For the length of one Move a solid is floor, ramp or wall. Floor is what the body can step on: it stops nobody
// sideways.
struct CapsuleMover::Walk {
  enum class Part { Nothing, Floor, Ramp, Wall };

  const CapsuleMover& mover;
  const Colliders& all;
  Volume body;
  const int layer = mover.object()->Layer();
  // Taken from the body at the start, so `body` must be declared before it and `reach` after it.
  // It holds through GoSideways, which leaves the height alone.
  const float feet = body.center.y - body.line.y - body.radius;
  const float reach = feet + mover.step_ + kSame;  // the highest floor

  Part PartOf(const Solid& solid, const Volume& volume) const {
    const bool straight = solid.flatness > 0.9999f, low = solid.bounds.max.y <= reach;
    if (straight && low) return Part::Floor;
    // Asked before the tests for walls, so that a body whose middle is inside a solid can walk
    // out.
    if (volume.Contains(body.center)) return Part::Nothing;
    // Sunk into a thing no higher than its middle, it comes up on top.
    if (straight) return solid.bounds.max.y <= body.center.y && Beside(body, volume) == 0 ? Part::Floor : Part::Wall;
    // Round things have a flatness of 0 and are ramps only while their top is within reach of a
    // step.
    return (solid.flatness > 0 ? Climbs(solid.flatness) : low) ? Part::Ramp : Part::Wall;
  }
  bool Climbs(float flatness) const { return flatness >= std::cos(glm::radians(mover.slope_)) - kSame; }

  template <class Call>
  void EachSolid(const Bounds& where, Call call) const {
    for (const Solid& solid : mover.near_) {
      if (!Meet(solid.bounds, where)) continue;
      const Colliders::Entry& entry = all[solid.number];
      // Layers are read anew on each pass and not kept in `near_`, so a changed layer counts at
      // once.
      if (!Physics::LayersMeet(layer, entry.object->Layer())) continue;
      const Part part = PartOf(solid, entry.volume);
      if (part != Part::Nothing) call(part, entry.volume, solid.bounds.max.y);
    }
  }

  std::optional<Stop> FirstWall(Vec3 way) const {
    std::optional<Stop> first;
    Bounds path = body.Around();
    path.Add({path.min + way - kSkin, path.max + way + kSkin});
    EachSolid(path, [&](Part part, const Volume& volume, float) {
      if (part == Part::Floor) return;
      Volume walker = body;
      // Lifted by one step, so that the low end of a ramp stops nobody. GroundFrom puts the feet
      // on it later.
      if (part == Part::Ramp) walker.center.y += mover.step_;
      const auto stop = Sweep(walker, way, volume, kSkin);
      if (stop && (!first || stop->share < first->share)) first = stop;
    });
    return first;
  }

  // Goes up to the first wall, then on with what is left of the way along that wall. With a way of
  // (1, 0, 1), a stop at share 0.5 and a normal of (-1, 0, 0), the rest (0.5, 0, 0.5) becomes (0,
  // 0, 0.5).
  void GoSideways(Vec3 way) {
    Vec3 last_wall(0);
    for (int turn = 0; turn < 4 && glm::dot(way, way) > 1e-12f; ++turn) {
      const auto stop = FirstWall(way);
      if (!stop) {
        body.center += way;
        return;
      }
      body.center += way * stop->share;
      way *= 1 - stop->share;
      const Vec3 wall = glm::normalize(Vec3(stop->normal.x, 0, stop->normal.z));
      way -= wall * glm::dot(way, wall);
      // `last_wall` is zero on the first turn, so only a slide that leads back into the previous
      // wall ends the move.
      if (glm::dot(way, last_wall) < 0) return;  // in a corner
      last_wall = wall;
    }
  }

  // The height at which the feet rest, at least `lowest`.
  float GroundFrom(float lowest) const {
    float ground = lowest;
    Bounds column = body.Around();
    column.min.y = lowest;
    EachSolid(column, [&](Part part, const Volume& volume, float top) {
      if (part == Part::Floor) {
        const float beside = Beside(body, volume), room = body.radius * body.radius - beside;
        // The round end sinks past an edge: with radius 0.5 and the edge 0.3 aside, `room` is 0.16
        // and the feet rest 0.1 below the top. Right above the box they rest on the top itself.
        if (room > 0) ground = std::max(ground, top - body.radius + std::sqrt(room));
      } else if (part == Part::Ramp) {
        Volume falling = body;
        falling.center.y += mover.step_;
        // The fall starts one step above the feet, so ramps can lift the body. With feet at 0, a
        // step of 0.3 and `lowest` at -0.1 it is 0.4 long, and a stop at half of it gives 0.1.
        const float way = feet + mover.step_ - lowest;
        const auto stop = Sweep(falling, {0, -way, 0}, volume, 0);
        if (stop && stop->normal.y >= kCarries) ground = std::max(ground, lowest + way * (1 - stop->share));
      }
    });
    return ground;
  }

  void GoUp(float way) {
    float share = 1;
    Bounds path = body.Around();
    path.max.y += way;
    EachSolid(path, [&](Part, const Volume& volume, float) {
      if (const auto stop = Sweep(body, {0, way, 0}, volume, kSkin)) share = std::min(share, stop->share);
    });
    body.center.y += way * share;
  }
};

void CapsuleMover::Fields(engine::Fields& f) {
  f("center", center_);
  f("radius", radius_);
  f("height", height_);
  f("step", step_);
  f("slope", slope_);
}

void CapsuleMover::OnEnable() {
  grounded_ = false;
  known_since_ = 0;
  known_ = {};
  Colliders::All().Add(*this, true);
}

void CapsuleMover::SetShape(Vec3 center, float radius, float height) {
  center_ = center;
  radius_ = radius;
  height_ = height;
  ShapeChanged();
}

Volume CapsuleMover::WorldVolume() const {
  // Rotation is left out, which keeps the capsule upright. The wider of the two sideways scales
  // counts: scale (2, 3, 1) turns radius 0.5 and height 2 into 1 and 6.
  const Vec3 scale = glm::abs(object()->Scale());
  return Volume::Capsule(object()->ToWorld(center_), radius_ * std::max(scale.x, scale.z), height_ * scale.y);
}

void CapsuleMover::Move(Vec3 delta) {
  if (delta == Vec3(0) || !ActiveInScene()) return;
  Colliders& all = Colliders::All();
  all.Sync();
  Walk walk{*this, all, all.VolumeOf(*this)};
  LookAround(walk.body, delta);
  const Vec3 start = walk.body.center;
  walk.GoSideways({delta.x, 0, delta.z});
  if (delta.y > 0) {
    walk.GoUp(delta.y);
    grounded_ = false;
  } else {
    const float lowest = walk.feet + delta.y, ground = walk.GroundFrom(lowest);
    // A level Move can still climb a step, but it never reports ground.
    grounded_ = delta.y < 0 && ground > lowest;
    walk.body.center.y += ground - walk.feet;
  }
  all.PlaceMover(*this, object()->Position() + walk.body.center - start);
}

void CapsuleMover::LookAround(const Volume& body, Vec3 delta) {
  Colliders& all = Colliders::All();
  Bounds path = body.Around();
  path.Add({path.min + delta, path.max + delta});
  const bool inside = known_.min.x <= path.min.x && known_.min.z <= path.min.z && path.max.x <= known_.max.x &&
                      path.max.z <= known_.max.z;
  // Renewed even when the memory is kept: earlier changes are checked right below, so the next
  // call needs to ask only for later ones.
  const uint64_t since = std::exchange(known_since_, all.Solids().Now());
  if (inside && !all.Solids().ChangedSince(known_, since)) return;
  known_ = {{path.min.x - kLookAhead, -1e30f, path.min.z - kLookAhead},
            {path.max.x + kLookAhead, 1e30f, path.max.z + kLookAhead}};
  near_.clear();
  all.Solids().Visit(known_, [&](int number) {
    const auto& entry = all[number];
    // Its own parents and children are left out, or it would bump into what it carries.
    if (!SameTree(entry.object, object()))
      near_.push_back({all.Solids().BoundsOf(number), number, Flatness(entry.volume)});
  });
}

}  // namespace engine
