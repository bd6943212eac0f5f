#include "spare/depth_texture_camera.h"

#include "engine/drawing/rendering.h"
#include "engine/world.h"

namespace Orlinth::Core {

using engine::Camera;
using engine::Graphics;

ENGINE_COMPONENT(DepthTextureCamera);

namespace {

constexpr int kSide = 1024;

}  // namespace

void DepthTextureCamera::OnCreate() {
  _rt = std::make_shared<engine::RenderTexture>(kSide, kSide);
  _camera = engine::NewObject("DepthCamera", object())->Add<Camera>();
  _camera->SetDepth(2);
  _camera->SetBackground({1, 1, 1, 0});
  _camera->SetLayers(engine::Layers({"Player"}));
  _camera->SetAspect(1);
  _camera->SetOrthographic(true);
  _camera->SetSize(10);
  _camera->SetTarget(_rt);
  _camera->SetReplacementShader("mavro/DeapthTextureShader");
  // From -1 … 1 to 0 … 1 on each axis.
  sm = engine::Mat4(0.5f);
  sm[3] = {0.5f, 0.5f, 0.5f, 1};
}

void DepthTextureCamera::OnFrame() {
  Graphics::SetGlobalMatrix("mavro_ProjectionMatrix", sm * _camera->Projection() * _camera->View());
  Graphics::SetGlobalTexture("mavro_DepthTexture", _rt);
}

}  // namespace Orlinth::Core
