#pragma once

#include <string>
#include <string_view>

#include "engine/drawing/camera.h"
#include "engine/names.h"

// A 3D scene within a page, shown on a widget of it: a template with a camera and lights of its own, which nothing of
// the map reaches. It is there as long as the widget.
//   const Ref<Stage> stage = Stage::In(Named("Row"), "SpyStage");
//   stage->Put("nan_jiandie04", "SpyGroup", {2.2f, 0, 0});
class Stage : public Component {
 public:
  // In place of what the widget showed before. Empty when there is no such widget or template.
  static Ref<Stage> In(Ref<Object> widget, const std::string& scene);

  Ref<Object> Scene() const { return scene_; }
  Ref<Object> Named(std::string_view name) const;  // of the scene; logged when missing
  // A copy of a template, below the scene's object of that name; below the scene itself when it is empty.
  Ref<Object> Put(const std::string& name, std::string_view parent = "", Vec3 at = Vec3(0)) const;

  engine::Ray Under(Vec2 screen) const;  // from the camera to what is seen at this point of the screen

  void OnFrame() override;
  void OnDestroy() override;

 private:
  Ref<Object> scene_;
  Ref<engine::Camera> camera_;
};
