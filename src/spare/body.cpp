#include "spare/body.h"

#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"

using engine::Colliders;

namespace {

constexpr float kPull = 9.81f;   // metres a second, each second
constexpr float kSunk = -0.01f;  // it rests a hair deep, so that it falls past what it only grazes

// How much of the way is free for all colliders of the object.
float FreeShare(const Object& object, Vec3 way) {
  Colliders& all = Colliders::All();
  all.Sync();
  float share = 1;
  const int own = all.On(object);
  for (int number = own; number >= 0; number = all[number].next == own ? -1 : all[number].next) {
    if (all[number].trigger || all[number].mover) continue;
    const engine::Volume& volume = all[number].volume;
    engine::Bounds path = volume.Around();
    path.Add({path.min + way, path.max + way});
    all.Solids().Visit(path, [&](int other) {
      const auto& still = all[other];
      if (still.object == &object || !engine::Physics::LayersMeet(object.Layer(), still.object->Layer())) return;
      if (const auto stop = engine::Sweep(volume, way, still.volume, kSunk)) share = std::min(share, stop->share);
    });
  }
  return share;
}

}  // namespace

void Body::SetKinematic(bool kinematic) {
  kinematic_ = kinematic;
  speed_ = 0;
}

void Body::OnFixedStep() {
  if (kinematic_) return;
  speed_ += kPull * Time::FixedStep();
  const Vec3 way(0, -speed_ * Time::FixedStep(), 0);
  const float share = FreeShare(*object(), way);
  if (share > 0) object()->SetPosition(object()->Position() + way * share);
  if (share < 1) speed_ = 0;
}
