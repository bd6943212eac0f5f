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
  f("root", root);
  f("plane", plane);
  f("direction", direction);
  f("drawingMaterial", drawingMaterial);
  f("layers", layers);
  f("offset", offset);
  f("size", size);
}

void MobileShadow::OnCreate() {
  texture = std::make_shared<engine::RenderTexture>(kSide, kSide);
  camera = object()->GetOrAdd<engine::Camera>();
  camera->SetOrthographic(true);
  camera->SetSize(size);
  camera->SetAspect(1);
  camera->SetFar(kFar);
  camera->SetLayers(layers);
  camera->SetBackground({0, 0, 0, 0});
  camera->SetTarget(texture);
  camera->SetReplacementShader(drawingMaterial->Shader());
  plane->OwnMaterials().front()->SetTexture(texture);
}

void MobileShadow::OnEnable() { camera->SetEnabled(true); }

void MobileShadow::OnDisable() {
  if (camera) camera->SetEnabled(false);
}

void MobileShadow::OnLateFrame() {
  const Vec3 light = direction->Euler();
  object()->SetEuler({light.x, light.y, 0});
  object()->SetPosition(root->Position() - direction->Forward() * offset);
  FitPlane();
}

Vec3 MobileShadow::OnGround(Vec3 corner) const {
  const Vec3 forward = object()->Forward();
  const Vec3 point = corner + forward * std::abs(corner.y / forward.y);
  return {point.x, kHeight, point.z};
}

void MobileShadow::FitPlane() {
  const Vec3 center = object()->Position(), up = object()->Up() * size, right = object()->Right() * size;
  const Vec3 c0 = OnGround(center + up + right), c1 = OnGround(center + up - right), c2 = OnGround(center - up + right);
  const engine::Ref<engine::Object> ground = plane->object();
  ground->SetLocalScale({glm::distance(c0, c1), glm::distance(c0, c2), 1});
  ground->SetPosition((c1 + c2) / 2.0f);
  ground->SetEuler({90, direction->Euler().y, 0});
}
