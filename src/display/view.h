#pragma once

#include "engine/drawing/rendering.h"

namespace display {

// What one camera sees.
class View {
 public:
  explicit View(const engine::Camera& camera);
  // By its layer; cameras in pages see pages, those on a stage that stage, others the scene.
  bool Shows(const engine::Object& object) const;
  bool LitBy(const engine::Object& light) const;  // a stage has lights of its own
  bool Sees(engine::Vec3 center, float radius) const;
  float Depth(engine::Vec3 place) const { return glm::dot(place - eye, forward); }  // metres in front of the camera
  float PixelsPerMetre(float depth) const { return scale_ / (orthographic_ ? 1 : std::max(depth, 0.1f)); }

  engine::Mat4 matrix{1};  // world to -1 ... 1
  engine::Vec3 eye{0}, forward{0}, right{0}, up{0};

 private:
  engine::Vec4 sides_[4] = {};  // planes that point inwards
  engine::LayerMask layers_ = 0;
  bool in_page_ = false;
  const engine::Object* stage_ = nullptr;
  bool orthographic_ = true;
  float scale_ = 1;
};

}  // namespace display
