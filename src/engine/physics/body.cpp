/*
 * Moves the enabled bodies by their velocity and lets them slide along what they hit. Each step
 * adds gravity, sweeps the object's colliders along the way and goes as far as the nearest stop.
 * What is left of the way and the velocity then loses its part into the surface, and the sweep is
 * repeated.
 */
#include "engine/physics/body.h"

#include "engine/fields.h"
#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"

namespace engine {

ENGINE_COMPONENT(Body);

namespace {

constexpr Vec3 kPull{0, -9.81f, 0};  // metres per second, each second
constexpr float kSunk = -0.01f;      // bodies come to rest a hair deep, so that they glide past what they only graze

// The first solid thing that any collider of the object meets on its way.
std::optional<Stop> FirstStop(const Object& object, Vec3 way) {
  Colliders& all = Colliders::All();
  std::optional<Stop> first;
  const int own = all.On(object);
  // The colliders of one object form a ring through `next`, so the walk ends on returning to the
  // first.
  for (int number = own; number >= 0; number = all[number].next == own ? -1 : all[number].next) {
    if (all[number].trigger || all[number].mover) continue;
    const Volume& volume = all[number].volume;
    Bounds path = volume.Around();
    // Covers the volume at both ends of the way, so that the search finds everything in between.
    path.Add({path.min + way, path.max + way});
    all.Solids().Visit(path, [&](int other) {
      const auto& still = all[other];
      if (still.object == &object) return;
      if (!Physics::LayersMeet(object.Layer(), still.object->Layer())) return;
      const auto stop = Sweep(volume, way, still.volume, kSunk);
      if (stop && (!first || stop->share < first->share)) first = stop;
    });
  }
  return first;
}

std::vector<Ref<Body>>& Bodies() {
  // Never destroyed, so bodies can still take themselves off the list while the program exits.
  static auto& bodies = *new std::vector<Ref<Body>>;
  return bodies;
}

}  // namespace

void Body::Fields(engine::Fields& f) {
  f("kinematic", kinematic_);
  f("gravity", gravity_);
  f("mass", mass_);
}

void Body::OnEnable() {
  Bodies().push_back(this);
  Colliders::All().SetBody(*object(), true);
}

void Body::OnDisable() {
  std::erase(Bodies(), Ref<Body>(this));
  Colliders::All().SetBody(*object(), false);
}

void Body::StepAll(float seconds) {
  for (const Ref<Body> body : Bodies()) body->Step(seconds);
}

void Body::Step(float seconds) {
  const bool endless = Physics::MeetingLayers(object()->Layer()) == 0;  // nothing could ever stop its fall
  if (kinematic_ || endless) return;
  if (gravity_) velocity_ += kPull * seconds;
  velocity_ *= free_;
  Vec3 way = velocity_ * seconds;
  // At most three sweeps; what remains of the way after that is dropped.
  for (int turn = 0; turn < 3 && way != Vec3(0); ++turn) {
    Colliders::All().Sync();
    const auto stop = FirstStop(*object(), way);
    const float share = stop ? stop->share : 1;
    if (share > 0) object()->SetPosition(object()->Position() + way * share);
    if (!stop) return;
    way *= 1 - share;
    // On a floor with normal (0, 1, 0), a remaining way of (3, -3, 0) becomes (3, 0, 0).
    way -= stop->normal * glm::dot(way, stop->normal);
    velocity_ -= stop->normal * glm::dot(velocity_, stop->normal);
    way *= free_;
    velocity_ *= free_;
  }
}

}  // namespace engine
