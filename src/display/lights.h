#pragma once

#include "display/gl.h"
#include "display/quads.h"
#include "display/view.h"

namespace display {

// The light of a scene: suns, the shadows of the first one, and a map of what the lamps light on the ground.
class Lights {
 public:
  static constexpr int kMostSuns = 4;
  struct Sun {
    engine::Vec3 way, color;
    engine::LayerMask layers;
  };

  explicit Lights(const Atlas& atlas);

  void Gather(const View& view);     // those that are on and light what it shows
  uint32_t SunsOn(int layer) const;  // a bit for each sun that lights it

  // Makes room in the shadow and lamp maps for what the camera sees between two heights.
  void Aim(const engine::Camera& camera, float low, float high);
  void BeginShadows() const;  // what is drawn from now on casts them
  int DrawLamps();
  void Use(const Program& program, int first_unit) const;  // two textures
  const engine::Mat4& ToShadow() const { return to_shadow_; }

 private:
  const Atlas& atlas_;
  std::vector<Sun> suns_;
  std::vector<const engine::Light*> lamps_;

  Texture shadows_, lamp_map_;
  Framebuffer shadow_frame_, lamp_frame_;
  engine::Mat4 to_shadow_{1};
  engine::Vec4 lamp_area_{0};     // left, back, width and depth in metres
  engine::Vec2 lamp_heights_{0};  // the lowest, and the span up to the highest
  Quads quads_;
};

}  // namespace display
