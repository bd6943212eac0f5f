#pragma once

#include <string>
#include <vector>

#include "engine/drawing/texture.h"
#include "engine/layers.h"
#include "engine/listed.h"
#include "engine/math.h"

namespace engine {

struct Ray {
  Vec3 origin, direction;
};

// Looks along its z axis. Screen points are pixels with y up, z the distance in front of the camera.
class Camera final : public Listed<Camera> {
 public:
  void Fields(engine::Fields& f) override;
  void OnCreate() override;

  static Ref<Camera> Main();  // the live one tagged "MainCamera"

  bool Orthographic() const { return orthographic_; }
  void SetOrthographic(bool orthographic) { orthographic_ = orthographic; }
  float Size() const { return size_; }  // half the height it sees, in metres, when orthographic
  void SetSize(float size) { size_ = size; }
  float FieldOfView() const { return field_of_view_; }  // degrees from bottom to top otherwise
  void SetFieldOfView(float degrees) { field_of_view_ = degrees; }
  float Far() const { return far_; }
  void SetFar(float far) { far_ = far; }
  LayerMask Layers() const { return layers_; }
  void SetLayers(LayerMask layers) { layers_ = layers; }
  Color Background() const { return background_; }
  void SetBackground(Color background) { background_ = background; }
  Asset<RenderTexture> Target() const { return target_; }  // empty: the window
  void SetTarget(Asset<RenderTexture> target) { target_ = std::move(target); }

  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const { return static_cast<float>(PixelWidth()) / PixelHeight(); }
  Mat4 View() const;        // world to camera, z forward
  Mat4 Projection() const;  // to -1 ... 1

  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 ScreenToWorld(Vec3 point) const;
  Ray ScreenRay(Vec2 point) const;

 private:
  bool orthographic_ = true;
  float size_ = 10, field_of_view_ = 60, near_ = 0.3f, far_ = 1000;
  LayerMask layers_ = kAllLayers;
  Color background_{0, 0, 0, 1};
  Vec2 target_size_{0};  // in pixels: content asks for a render target of its own
  Asset<RenderTexture> target_;
};

}  // namespace engine
