/*
 * Turns an object's place and rotation into view and projection matrices, and converts points
 * between the world and the screen. Both directions depend on PixelWidth and PixelHeight, which
 * come from the render target when there is one and from the window otherwise. ScreenRay is built
 * from two ScreenToWorld points, so it follows the same projection rules.
 */
#include "engine/drawing/camera.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/screen.h"
#include "engine/fields.h"

namespace engine {

ENGINE_COMPONENT(Camera);

void Camera::Fields(engine::Fields& f) {
  f("orthographic", orthographic_);
  f("size", size_);
  f("fieldOfView", field_of_view_);
  f("near", near_);
  f("far", far_);
  f("layers", layers_);
  f("background", background_);
  f("target", target_size_);
}

void Camera::OnCreate() {
  // Written as a negation so that a NaN size is refused as well. A target that was set earlier is
  // kept.
  if (!(target_size_.x > 0 && target_size_.y > 0) || target_) return;
  // Each side is held to 1 ... 8192 pixels, so 0.5 x 10000 becomes 1 x 8192.
  const Vec2 pixels = glm::clamp(target_size_, 1.f, 8192.f);
  target_ = std::make_shared<RenderTexture>(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
}

Ref<Camera> Camera::Main() {
  for (Camera* camera : Live())
    if (camera->object()->Tag() == "MainCamera") return camera;
  return nullptr;
}

int Camera::PixelWidth() const { return target_ ? target_->Width() : Screen::Width(); }
int Camera::PixelHeight() const { return target_ ? target_->Height() : Screen::Height(); }

Mat4 Camera::View() const {
  const Ref<Object> eye = object();
  // The inverse of the eye's pose: first move the eye to the origin, then undo its rotation. The
  // object's scale plays no part.
  return glm::mat4_cast(glm::conjugate(eye->Rotation())) * glm::translate(Mat4(1), -eye->Position());
}

Mat4 Camera::Projection() const {
  if (!orthographic_) return glm::perspectiveLH_NO(glm::radians(field_of_view_), Aspect(), near_, far_);
  // The lower limit keeps the orthographic box from collapsing, which would divide by zero in the
  // matrix.
  const float height = std::max(size_, 1e-4f), width = height * Aspect();
  return glm::orthoLH_NO(-width, width, -height, height, near_, far_);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Ref<Object> eye = object();
  const Vec3 seen = glm::conjugate(eye->Rotation()) * (point - eye->Position());
  const Vec4 clip = Projection() * Vec4(seen, 1);
  // A point in the plane of a perspective camera has w = 0; dividing by 1 instead avoids
  // infinities.
  const float w = clip.w != 0 ? clip.w : 1;
  // z is the distance in camera space, not the clip depth, because ScreenToWorld takes it in that
  // form.
  return {(clip.x / w + 1) / 2 * PixelWidth(), (clip.y / w + 1) / 2 * PixelHeight(), seen.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  const Vec2 share(point.x / PixelWidth() * 2 - 1, point.y / PixelHeight() * 2 - 1);
  // Half the visible height at that distance: with 60 degrees and z = 10 it is tan(30°) * 10,
  // about 5.77. An orthographic camera sees the same height at every distance.
  const float height = orthographic_ ? size_ : std::tan(glm::radians(field_of_view_) / 2) * point.z;
  const Ref<Object> eye = object();
  return eye->Position() + eye->Rotation() * Vec3(share.x * height * Aspect(), share.y * height, point.z);
}

Ray Camera::ScreenRay(Vec2 point) const {
  // Two points under the same pixel, one metre apart in depth, give the direction. They spread
  // from the eye in perspective and run parallel to z when orthographic.
  const Vec3 from = ScreenToWorld(Vec3(point, near_));
  return {from, glm::normalize(ScreenToWorld(Vec3(point, near_ + 1)) - from)};
}

}  // namespace engine
