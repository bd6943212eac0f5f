/*
 * Draws one frame, camera by camera. For each, the lights and the meshes in view are gathered,
 * shadows and lamps are drawn, and then the picture itself: plain solids, floors, see-through
 * meshes, flat pictures. Cameras without a target share the window's own buffer, which is copied
 * to the real window once at the end; a camera with a target is left out unless that target is
 * wanted.
 */
#include "display/scene.h"

#include <algorithm>
#include <glm/gtc/type_ptr.hpp>

#include "display/solid_shader.h"
#include "engine/clock.h"

namespace display {

namespace {

// The rates of time in the water shader are multiples of 0.01, so every wave makes whole turns in
// this span of about 628 seconds: 0.3 makes 30, 0.16 makes 16, 0.45 makes 45. With any other rate
// the sea would jump when the time wraps.
constexpr double kWaves = 100 * glm::two_pi<double>();  // seconds after which all of the sea's begin anew together

// Without a graphics card.
bool DrawnByProcessor() {
  const std::string_view driver(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
  return driver.find("llvmpipe") != driver.npos || driver.find("softpipe") != driver.npos;
}

}  // namespace

Scene::Scene(Stock& stock, bool fine)
    : stock_(stock),
      lights_(stock.atlas),
      flats_(stock),
      program_(kSolidVertex, kSolidFragment),
      floor_program_(kSolidVertex, kSolidFragment, "#define FLOOR\n"),
      rich_program_(kSolidVertex, kSolidFragment, "#define RICH\n"),
      shadow_program_(kShadowVertex, kShadowFragment),
      samples_(fine || !DrawnByProcessor() ? 4 : 0) {
  // The faces built in solids.cpp go clockwise as seen from outside; a new shape that doesn't
  // would be culled.
  glFrontFace(GL_CW);
  glCullFace(GL_BACK);
  glDepthFunc(GL_LEQUAL);
}

int Scene::Draw() {
  UseWindow();
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  int draws = 0;
  for (const engine::Camera* camera : engine::Camera::Live()) {
    const engine::Asset<engine::RenderTexture> target = camera->Target();
    if (!target || stock_.targets.Wanted(*target)) draws += Draw(*camera);
  }
  ShowWindow();
  solids_.EndFrame();
  return draws;
}

int Scene::Draw(const engine::Camera& camera) {
  const View view(camera);
  // The order matters: the solids ask the lights which suns reach a layer, and the lights are then
  // aimed by the heights that the solids found. The camera's framebuffer is bound only after the
  // shadow and lamp passes.
  lights_.Gather(view);
  solids_.Gather(view, lights_, stock_);
  flats_.Gather(view);
  lights_.Aim(camera, solids_.Low(), solids_.High());
  const int light_draws = DrawShadows() + lights_.DrawLamps();
  if (const engine::Asset<engine::RenderTexture> target = camera.Target()) {
    stock_.targets.Use(*target);
  } else {
    UseWindow();
  }
  return light_draws + DrawView(view, camera.Background());
}

int Scene::DrawView(const View& view, engine::Color background) {
  const float alpha = background.a;
  glDepthMask(GL_TRUE);
  // Colours are kept multiplied by their alpha, as the blending below expects: (1, 0.5, 0) at
  // alpha 0.5 is cleared to (0.5, 0.25, 0, 0.5).
  glClearColor(background.r * alpha, background.g * alpha, background.b * alpha, alpha);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  Use(program_, view);
  int draws = solids_.DrawSolid(program_);
  Use(floor_program_, view);
  draws += solids_.DrawFloors(floor_program_);

  // From here on depth is tested but not written, so that see-through things don't cut each other
  // out.
  glDepthMask(GL_FALSE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  Use(rich_program_, view);
  draws += solids_.DrawClear(rich_program_);
  glDisable(GL_CULL_FACE);
  draws += flats_.Draw(view);
  glDepthMask(GL_TRUE);
  return draws;
}

void Scene::Use(const Program& program, const View& view) const {
  program.Use();
  glUniformMatrix4fv(program["matrix"], 1, false, glm::value_ptr(view.matrix));
  // Wrapped while still a double; a large float would move the waves in jerks.
  glUniform1f(program["time"], static_cast<float>(std::fmod(engine::Time::Now(), kWaves)));
  // Unit 0 is for the atlas and SolidBatch::Draw takes 1 to 3, so the lights begin at 4.
  lights_.Use(program, 4);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, stock_.atlas.White().texture);
}

int Scene::DrawShadows() {
  glEnable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_TRUE);
  lights_.BeginShadows();
  shadow_program_.Use();
  glUniformMatrix4fv(shadow_program_["matrix"], 1, false, glm::value_ptr(lights_.ToShadow()));
  return solids_.DrawShadows(shadow_program_);
}

void Scene::UseWindow() {
  const int width = engine::Screen::Width(), height = engine::Screen::Height();
  if (smooth_.size != engine::Vec2(width, height)) {
    smooth_ = {MakeGl<Renderbuffer>(glGenRenderbuffers),
               MakeGl<Renderbuffer>(glGenRenderbuffers),
               MakeGl<Framebuffer>(glGenFramebuffers),
               {width, height}};
    glBindFramebuffer(GL_FRAMEBUFFER, smooth_.frame);
    glBindRenderbuffer(GL_RENDERBUFFER, smooth_.color);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples_, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, smooth_.color);
    glBindRenderbuffer(GL_RENDERBUFFER, smooth_.depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples_, GL_DEPTH_COMPONENT24, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, smooth_.depth);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, smooth_.frame);
  glViewport(0, 0, width, height);
}

void Scene::ShowWindow() {
  const int width = engine::Screen::Width(), height = engine::Screen::Height();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smooth_.frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(0, 0, width, height);
}

}  // namespace display
