/*
 * Collects the suns and lamps that light a view and prepares two maps for shaders: depths as seen
 * from the first sun, and lamp light as seen from above. Gather picks the lights, Aim fits both
 * maps to what the camera sees, BeginShadows readies the first for the caller's drawing, DrawLamps
 * fills the second, and Use hands all of it to a program. Aim reads the suns of Gather, and
 * DrawLamps reads the area and heights set by Aim, so this order has to hold.
 */
#include "display/lights.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

namespace display {

using engine::Light;
using engine::Mat4;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr int kShadowSide = 2048, kLampSide = 256;
constexpr float kStep = 8;        // metres by which the shadow map grows and moves, so that its edges do not crawl
constexpr float kFarthest = 250;  // metres in front of the camera that get shadows
constexpr float kReach = 150;     // metres towards the sun from where shadows fall

// Light adds up; alpha keeps the height of the highest lamp, so that nothing far below is lit.
constexpr const char* kLampFragment = R"(
in vec3 place;
in vec4 tint;
flat in uint kind;
uniform sampler2DArray pictures;
out vec4 color;
void main() {
  float near = texture(pictures, place).a;
  color = vec4(tint.rgb * near, near > 0.01 ? float(kind) / 255.0 : 0.0);
})";

Texture NewMap(int side, GLint format, GLenum channels, GLenum kind) {
  auto map = MakeGl<Texture>(glGenTextures);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, map);
  glTexImage2D(GL_TEXTURE_2D, 0, format, side, side, 0, channels, kind, nullptr);
  // The default minifying filter expects mipmaps; without them the texture would be incomplete, so
  // the filter must be set.
  for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  for (GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, edge, GL_CLAMP_TO_EDGE);
  return map;
}

Vec3 ToVec(engine::Color color, float share) { return Vec3(color.r, color.g, color.b) * share; }

}  // namespace

Lights::Lights(const Atlas& atlas)
    : atlas_(atlas),
      shadows_(NewMap(kShadowSide, GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT)),
      lamp_map_(NewMap(kLampSide, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE)),
      shadow_frame_(MakeGl<Framebuffer>(glGenFramebuffers)),
      lamp_frame_(MakeGl<Framebuffer>(glGenFramebuffers)),
      quads_(kLampFragment) {
  glBindFramebuffer(GL_FRAMEBUFFER, lamp_frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, lamp_map_, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadows_, 0);
  // This frame has depth only. In OpenGL 3.3 a draw or read buffer without an attachment would
  // make it incomplete.
  glDrawBuffer(GL_NONE);
  glReadBuffer(GL_NONE);
  glBindTexture(GL_TEXTURE_2D, shadows_);
  // With comparison on, a shadow sampler gets the result of a depth test and not the depth itself.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
}

void Lights::Gather(const View& view) {
  suns_.clear();
  lamps_.clear();
  for (const Light* light : Light::Live()) {
    if (!view.LitBy(*light->object())) continue;
    if (light->Kind() == engine::LightKind::Lamp) {
      lamps_.push_back(light);
    } else if (suns_.size() < kMostSuns) {
      suns_.push_back({light->object()->Forward(), ToVec(light->GetColor(), light->Intensity()), light->Layers()});
    }
  }
  // The strongest one casts shadows.
  const auto strength = [](const Sun& sun) { return sun.color.x + sun.color.y + sun.color.z; };
  // Aim takes its direction from the front, and the bits of SunsOn and the arrays of Use follow
  // this order, so the list must not be sorted again between them.
  std::sort(suns_.begin(), suns_.end(), [&](const Sun& a, const Sun& b) { return strength(a) > strength(b); });
}

uint32_t Lights::SunsOn(int layer) const {
  uint32_t suns = 0;
  // Bit `i` stands for `suns_[i]`: if only the second sun has the layer, the result is 2.
  for (size_t i = 0; i < suns_.size(); ++i)
    if (suns_[i].layers >> layer & 1) suns |= 1u << i;
  return suns;
}

void Lights::Aim(const engine::Camera& camera, float low, float high) {
  // Without a sun the map looks straight down.
  const Vec3 way = suns_.empty() ? Vec3(0, -1, 0) : suns_.front().way;
  // The conjugate of a unit quaternion is its inverse, so `turn` brings points of the scene into
  // the sun's axes.
  const Mat4 turn = glm::mat4_cast(glm::conjugate(engine::LookRotation(way)));
  const float farthest = std::min(kFarthest, camera.Far());
  engine::Bounds seen{Vec3(1e9f), Vec3(-1e9f)}, lit = seen;
  const Vec2 size(camera.PixelWidth(), camera.PixelHeight());
  for (Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
    const engine::Ray ray = camera.ScreenRay(corner * size);
    for (float height : {low, high}) {
      // Finds where the ray through a corner meets the plane at this height: from 10 down to 0
      // with a slope of -0.5 it takes 20 metres. A ray that rises or hardly falls gets the
      // farthest distance.
      const float distance = ray.direction.y < -0.01f ? (height - ray.origin.y) / ray.direction.y : farthest;
      const Vec3 point = ray.origin + ray.direction * std::clamp(distance, 0.f, farthest);
      const Vec3 from_sun = Vec3(turn * engine::Vec4(point, 1));
      seen.Add({point, point});
      lit.Add({from_sun, from_sun});
    }
  }
  // Rounded outwards to whole steps: 3.5 to 17 becomes 0 to 24.
  const Vec3 from = glm::floor(lit.min / kStep) * kStep, to = glm::ceil(lit.max / kStep) * kStep;
  // The near side is moved towards the sun, so that things outside the picture can still throw
  // shadows into it.
  to_shadow_ = glm::orthoLH_NO(from.x, to.x, from.y, to.y, from.z - kReach, to.z) * turn;
  // The lower bounds of 1 here and below keep the height division and the projection in DrawLamps
  // from a span of 0.
  lamp_heights_ = {low, std::max(high - low, 1.f)};
  lamp_area_ = {seen.min.x, seen.min.z, std::max(seen.Size().x, 1.f), std::max(seen.Size().z, 1.f)};
}

void Lights::BeginShadows() const {
  // Frame and viewport stay set for whatever the caller draws next. The depth mask has to be on,
  // or glClear leaves the old depths.
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame_);
  glViewport(0, 0, kShadowSide, kShadowSide);
  glClear(GL_DEPTH_BUFFER_BIT);
}

int Lights::DrawLamps() {
  for (const Light* lamp : lamps_) {
    const Vec3 at = lamp->object()->Position();
    const float reach = lamp->Range();
    engine::Color color = lamp->GetColor();
    color.a *= std::min(lamp->Intensity(), 1.f);
    // The height travels as a whole number that the shader divides by 255: a lamp at 3, with a low
    // end of 1 and a span of 4, gives 127.
    const auto height = static_cast<uint32_t>(std::clamp((at.y - lamp_heights_.x) / lamp_heights_.y, 0.f, 1.f) * 255);
    quads_.Add(atlas_.Dot(), {at.x - reach, at.z - reach, 0}, {2 * reach, 0, 0}, {0, 2 * reach, 0}, color, height);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, lamp_frame_);
  glViewport(0, 0, kLampSide, kLampSide);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glDisable(GL_DEPTH_TEST);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE);
  // Blend state is global, so the equation is set back after drawing; GL_MAX ignores the blend
  // factors.
  glBlendEquationSeparate(GL_FUNC_ADD, GL_MAX);
  const engine::Vec4& area = lamp_area_;
  const int draws = quads_.Draw(glm::ortho(area.x, area.x + area.z, area.y, area.y + area.w, -1.f, 1.f));
  glBlendEquation(GL_FUNC_ADD);
  return draws;
}

void Lights::Use(const Program& program, int first_unit) const {
  // Places without a sun stay zero, so the full arrays can be sent whatever the number of suns.
  Vec3 ways[kMostSuns] = {}, colors[kMostSuns] = {};
  for (size_t i = 0; i < suns_.size(); ++i) {
    // The shader gets the way towards the sun, against the light.
    ways[i] = -suns_[i].way;
    colors[i] = suns_[i].color;
  }
  // These calls act on the program in use, so `program` must have been made current before.
  glUniform3fv(program["sun_ways"], kMostSuns, glm::value_ptr(ways[0]));
  glUniform3fv(program["sun_colors"], kMostSuns, glm::value_ptr(colors[0]));
  glUniformMatrix4fv(program["to_shadow"], 1, false, glm::value_ptr(to_shadow_));
  glUniform4fv(program["lamp_area"], 1, glm::value_ptr(lamp_area_));
  glUniform2fv(program["lamp_heights"], 1, glm::value_ptr(lamp_heights_));
  glUniform1i(program["shadows"], first_unit);
  glUniform1i(program["lamps"], first_unit + 1);
  glActiveTexture(GL_TEXTURE0 + first_unit);
  glBindTexture(GL_TEXTURE_2D, shadows_);
  glActiveTexture(GL_TEXTURE0 + first_unit + 1);
  glBindTexture(GL_TEXTURE_2D, lamp_map_);
}

}  // namespace display
