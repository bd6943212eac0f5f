/*
 * Describes the shapes that objects lend to the physics, each worked out from the object's present
 * place, rotation and scale. Setters store the new value and then report it through ShapeChanged,
 * which makes the registry in Colliders ask for WorldVolume again.
 */
#include "engine/physics/collider.h"

#include "engine/drawing/rendering.h"
#include "engine/fields.h"
#include "engine/physics/colliders.h"

namespace engine {

ENGINE_COMPONENT(BoxCollider);
ENGINE_COMPONENT(SphereCollider);
ENGINE_COMPONENT(MeshCollider);

namespace {

// Nothing when the object shows nothing.
std::optional<Bounds> MeshAround(const Object& object) {
  const Ref<MeshRenderer> renderer = object.Get<MeshRenderer>();
  if (!renderer || !renderer->GetMesh()) return {};
  return renderer->LocalBounds();
}

Volume BoxOn(const Object& object, Vec3 center, Vec3 size) {
  return Volume::Box(object.ToWorld(center), object.Rotation(), size * object.Scale());
}

}  // namespace

// Registered as no mover; CapsuleMover overrides this to register as one.
void Collider::OnEnable() { Colliders::All().Add(*this, false); }
void Collider::OnDisable() { Colliders::All().Remove(*this); }
// Update ignores a collider without a number, so shapes can be set while it is switched off; Add
// reads them later.
void Collider::ShapeChanged() { Colliders::All().Update(*this); }
Bounds Collider::WorldBounds() const { return WorldVolume().Around(); }

void Collider::SetTrigger(bool trigger) {
  // Without this, setting the same value would still count as a change and have the contacts
  // looked at again.
  if (trigger_ == trigger) return;
  trigger_ = trigger;
  ShapeChanged();
}

void BoxCollider::Fields(engine::Fields& f) {
  f("center", center_);
  f("size", size_);
  f("trigger", trigger_);
}

void BoxCollider::SetSize(Vec3 size) {
  size_ = size;
  ShapeChanged();
}

void BoxCollider::FitToMesh() {
  // The mesh is measured once, here; MeshCollider measures it whenever its volume is asked for.
  const auto bounds = MeshAround(*object());
  if (!bounds) return;
  center_ = bounds->Center();
  size_ = bounds->Size();
  ShapeChanged();
}

Volume BoxCollider::WorldVolume() const { return BoxOn(*object(), center_, size_); }

void SphereCollider::Fields(engine::Fields& f) {
  f("center", center_);
  f("radius", radius_);
  f("trigger", trigger_);
}

void SphereCollider::SetRadius(float radius) {
  radius_ = radius;
  ShapeChanged();
}

Volume SphereCollider::WorldVolume() const {
  const Vec3 scale = glm::abs(object()->Scale());
  // A ball stays a ball, so the largest scale counts: radius 0.5 under scale (1, 2, 1) becomes 1.
  return Volume::Ball(object()->ToWorld(center_), radius_ * std::max({scale.x, scale.y, scale.z}));
}

Volume MeshCollider::WorldVolume() const {
  const auto bounds = MeshAround(*object());
  return bounds ? BoxOn(*object(), bounds->Center(), bounds->Size()) : Volume();
}

}  // namespace engine
