#pragma once

#include "engine/names.h"

namespace engine {
class Camera;
}

// The designer's view. The right button moves the map, the wheel zooms to the pointer; the middle button turns the view
// around, and a click with it changes between a look from the side and one from above.
class CameraAction : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;
  void LookAt(Vec3 place);  // in the scene

 private:
  void Scale();
  void Translate();
  void Rotate();
  void Look(float pitch, float yaw);  // degrees; at what is in the middle now
  Vec3 Under(Vec2 screen) const;      // place in the scene, at the height of what is looked at

  Ref<engine::Camera> camera_;
  float height_ = 0;  // of the floor in the middle, in metres
  Vec2 last_{0};      // pointer, in pixels
  Vec2 pressed_{0};
  float pitch_ = 0, yaw_ = 0;
};
