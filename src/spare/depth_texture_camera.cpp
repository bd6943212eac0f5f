/*
 * Gives shaders a picture from a camera of its own and the matrix to look it up. OnCreate builds
 * camera and texture once; OnFrame publishes both through the shared maps in ShaderValues.
 */
#include "spare/depth_texture_camera.h"

#include "engine/drawing/rendering.h"
#include "engine/world.h"
#include "spare/shader_values.h"

namespace Orlinth::Core {

using engine::Camera;

ENGINE_COMPONENT(DepthTextureCamera);

namespace {

constexpr int kSide = 1024;

}  // namespace

void DepthTextureCamera::OnCreate() {
  target_picture_ = std::make_shared<engine::RenderTexture>(kSide, kSide);
  camera_ = engine::NewObject("DepthCamera", object())->Add<Camera>();
  camera_->SetBackground({1, 1, 1, 0});
  camera_->SetLayers(engine::Layers({"Player"}));
  camera_->SetSize(10);
  camera_->SetTarget(target_picture_);
  // From -1 … 1 to 0 … 1 on each axis.
  to_texture_ = engine::Mat4(0.5f);
  // The last column shifts after halving: -1 gives -0.5 + 0.5 = 0, and 1 gives 1.
  to_texture_[3] = {0.5f, 0.5f, 0.5f, 1};
}

void DepthTextureCamera::OnFrame() {
  // Applied from right to left: view, projection, then texture range.
  ShaderValues::matrices["mavro_ProjectionMatrix"] = to_texture_ * camera_->Projection() * camera_->View();
  ShaderValues::textures["mavro_DepthTexture"] = target_picture_;
}

}  // namespace Orlinth::Core
