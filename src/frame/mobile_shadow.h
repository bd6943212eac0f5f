#pragma once

#include <vector>

#include "engine/asset.h"
#include "engine/component.h"
#include "engine/layers.h"

namespace engine {
class Camera;
class Material;
class MeshRenderer;
class RenderTexture;
}  // namespace engine

// A shadow without shadow maps: the silhouettes of a group of objects on a plane that lies under them.
class MobileShadow : public engine::Component {
 public:
  void OnCreate() override;
  void OnLateFrame() override;
  void Fields(engine::Fields& f) override;

 private:
  void FitPlane();

  engine::Ref<engine::Object> root;  // what casts the shadow is below it
  engine::Ref<engine::MeshRenderer> plane;
  engine::Ref<engine::Object> direction;  // its forward is the light's
  engine::Asset<engine::Material> drawingMaterial;
  int layers = 0;    // mask
  float offset = 0;  // from `root` back along the light
  float size = 0;    // half the side of the area
  engine::Asset<engine::RenderTexture> texture;
  engine::Ref<engine::Camera> camera;
  std::vector<engine::Ref<engine::MeshRenderer>> casters;
};
