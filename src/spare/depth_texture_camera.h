#pragma once

#include "engine/assets/asset.h"
#include "engine/component.h"

namespace engine {
class Camera;
class RenderTexture;
}  // namespace engine

namespace Orlinth::Core {

// Draws the layer "Player" into a texture each frame and publishes it, with the matrix that maps the world into it.
class DepthTextureCamera : public engine::Component {
 public:
  void OnCreate() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Camera> camera_;
  engine::Asset<engine::RenderTexture> target_picture_;
  engine::Mat4 to_texture_{1};
};

}  // namespace Orlinth::Core
