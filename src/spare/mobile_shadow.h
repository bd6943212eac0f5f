#pragma once

#include "engine/assets/asset.h"
#include "engine/component.h"
#include "engine/layers.h"

namespace engine {
class Camera;
class MeshRenderer;
class RenderTexture;
}  // namespace engine

// A shadow without shadow maps: what stands on some layers around `root`, drawn on a plane on the
// ground.
class MobileShadow : public engine::Component {
 public:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;
  void Fields(engine::Fields& f) override;

 private:
  engine::Vec3 OnGround(engine::Vec3 corner) const;  // seen along the light
  void FitPlane();

  engine::Ref<engine::Object> root_;
  engine::Ref<engine::MeshRenderer> plane_;
  engine::Ref<engine::Object> direction_;  // its forward is the light's
  engine::LayerMask layers_ = 0;
  float offset_ = 0;  // of the viewpoint from `root`, back along the light
  float size_ = 0;    // half the side of the area
  engine::Asset<engine::RenderTexture> texture_;
  engine::Ref<engine::Camera> camera_;  // the viewpoint, on this object
};
