#include "devtools/editor/camera_action.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/camera.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/ui/pointer.h"

ENGINE_COMPONENT(CameraAction);

using engine::Input;

namespace {

constexpr float kNotch = 0.87f;                            // of the size that is left by a notch of the wheel
constexpr float kSmallest = 3, kLargest = 90;              // metres, half the height of the picture
constexpr float kFar = 200;                                // metres from what it looks at
constexpr float minRotateAngle = 10, maxRotateAngle = 89;  // degrees
constexpr float kSide = 30.93f, kAbove = 89;               // its two poses
constexpr float kDegree = 3;                               // pixels for one
constexpr float kClick = 4;                                // pixels

Vec2 Middle() { return Vec2(engine::Screen::Width(), engine::Screen::Height()) * 0.5f; }

}  // namespace

void CameraAction::OnStart() {
  camera_ = Get<engine::Camera>();
  pitch_ = object()->Euler().x;
  yaw_ = object()->Euler().y;
  last_ = Input::PointerPosition();
}

void CameraAction::OnFrame() {
  const engine::Ray ray = camera_->ScreenRay(Middle());
  if (const auto floor = engine::Physics::RayCast(ray.origin, ray.direction, 1000, engine::Layers({"Mesh"})))
    height_ = floor->point.y;
  Scale();
  Translate();
  Rotate();
  last_ = Input::PointerPosition();
}

Vec3 CameraAction::Under(Vec2 screen) const {
  const engine::Ray ray = camera_->ScreenRay(screen);
  return ray.origin + ray.direction * ((height_ - ray.origin.y) / ray.direction.y);
}

void CameraAction::Scale() {
  if (Input::Wheel() == 0 || engine::Pointer::OverInterface()) return;
  const Vec3 before = Under(Input::PointerPosition());
  camera_->SetSize(std::clamp(camera_->Size() * std::pow(kNotch, Input::Wheel()), kSmallest, kLargest));
  object()->Translate(before - Under(Input::PointerPosition()));
}

void CameraAction::Translate() {
  if (Input::PointerHeld(1)) object()->Translate(Under(last_) - Under(Input::PointerPosition()));
}

void CameraAction::Rotate() {
  const Vec2 pointer = Input::PointerPosition();
  if (Input::PointerDown(2)) pressed_ = pointer;
  if (Input::PointerUp(2) && glm::distance(pointer, pressed_) < kClick) Look(pitch_ > 60 ? kSide : kAbove, yaw_);
  if (!Input::PointerHeld(2) || pointer == last_ || glm::distance(pointer, pressed_) < kClick) return;
  const Vec2 moved = (pointer - last_) / kDegree;
  Look(pitch_ - moved.y, yaw_ + moved.x);
}

void CameraAction::LookAt(Vec3 place) { object()->SetPosition(place - object()->Forward() * kFar); }

void CameraAction::Look(float pitch, float yaw) {
  const Vec3 target = Under(Middle());
  pitch_ = std::clamp(pitch, minRotateAngle, maxRotateAngle);
  yaw_ = yaw;
  object()->SetEuler({pitch_, yaw_, 0});
  object()->SetPosition(target - object()->Forward() * kFar);
}
