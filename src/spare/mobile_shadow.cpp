/*
 * Draws a shadow by looking at the chosen layers from the light's side with a camera of its own
 * and showing the picture on a ground plane. OnCreate ties camera, texture and plane together.
 * After that, OnLateFrame moves the camera with `root_` and refits the plane to the area the
 * camera sees.
 */
#include "spare/mobile_shadow.h"

#include <cmath>

#include "engine/drawing/rendering.h"
#include "engine/fields.h"

using engine::Vec3;

ENGINE_COMPONENT(MobileShadow);

namespace {

constexpr int kSide = 512;
constexpr float kFar = 100;
constexpr float kHeight = 0.01f;  // above the ground

}  // namespace

void MobileShadow::Fields(engine::Fields& f) {
  f("root", root_);
  f("plane", plane_);
  f("direction", direction_);
  f("layers", layers_);
  f("offset", offset_);
  f("size", size_);
}

void MobileShadow::OnCreate() {
  texture_ = std::make_shared<engine::RenderTexture>(kSide, kSide);
  camera_ = object()->GetOrAdd<engine::Camera>();
  camera_->SetSize(size_);
  camera_->SetFar(kFar);
  camera_->SetLayers(layers_);
  camera_->SetBackground({0, 0, 0, 0});
  camera_->SetTarget(texture_);
  plane_->OwnMaterials().front()->SetTexture(texture_);
}

void MobileShadow::OnEnable() { camera_->SetEnabled(true); }

void MobileShadow::OnDisable() {
  if (camera_) camera_->SetEnabled(false);
}

void MobileShadow::OnLateFrame() {
  const Vec3 light = direction_->Euler();
  object()->SetEuler({light.x, light.y, 0});
  object()->SetPosition(root_->Position() - direction_->Forward() * offset_);
  // Reads this object's position and axes, so it has to follow the two lines that set them.
  FitPlane();
}

// Slides a corner along the view until its height is used up: at height 10 with forward.y -0.5 it
// travels 20 units. The light must not be level, since forward.y divides.
Vec3 MobileShadow::OnGround(Vec3 corner) const {
  const Vec3 forward = object()->Forward();
  const Vec3 point = corner + forward * std::abs(corner.y / forward.y);
  return {point.x, kHeight, point.z};
}

void MobileShadow::FitPlane() {
  const Vec3 center = object()->Position(), up = object()->Up() * size_, right = object()->Right() * size_;
  const Vec3 c0 = OnGround(center + up + right), c1 = OnGround(center + up - right), c2 = OnGround(center - up + right);
  const engine::Ref<engine::Object> ground = plane_->object();
  ground->SetLocalScale({glm::distance(c0, c1), glm::distance(c0, c2), 1});
  // c1 and c2 are opposite corners, so their midpoint is the centre of the area.
  ground->SetPosition((c1 + c2) / 2.0f);
  ground->SetEuler({90, direction_->Euler().y, 0});
}
