#pragma once

#include <vector>

#include "engine/drawing/material.h"
#include "engine/drawing/sprite.h"
#include "engine/listed.h"

namespace engine {

// A short-lived effect of many small pictures. It keeps time only; the display works out where the pictures are.
// Two numbers "a,b" are the range from which each particle draws its own.
class ParticleSystem final : public Listed<ParticleSystem> {
 public:
  void Fields(engine::Fields& f) override;
  void OnEnable() override;

  void Play();                                   // from the start, unless it plays already
  void Stop();                                   // no new particles; those in the air live on
  void Rewind();                                 // as if it had never played
  bool Playing() const;                          // ends by itself once the last particle is gone, unless it loops
  double Age() const;                            // seconds since Play
  double StoppedAt() const { return stopped_; }  // age at which new particles ended

  struct Look {
    float duration = 1;  // seconds in which particles are born
    bool loops = false;
    float rate = 0;      // particles a second
    int burst = 10;      // at once at the start of each round
    Vec2 life{0.5f, 1};  // seconds
    Vec2 speed{1, 2};    // metres a second, pixels in the interface; along y within `spread`
    Vec2 size{0.1f, 0.2f};
    float shrink = 0;               // share of the size lost over a life
    float spread = 30;              // degrees around y; 180 is every direction
    float radius = 0;               // of the ball in which they are born
    float gravity = 0;              // added to the speed each second, downwards
    float spin = 0;                 // degrees a second
    std::vector<Color> colors{{}};  // over a life, first to last
    Asset<Sprite> sprite;           // empty: a soft dot
  };
  const Look& GetLook() const { return look_; }

  // How its particles are drawn; empty: the usual way. The vector "_Area" (left, bottom, right, top in the world) hides
  // what lies outside.
  const Asset<Material>& GetMaterial() const { return material_; }
  void SetMaterial(Asset<Material> material) { material_ = std::move(material); }

 private:
  double Clock() const;

  Look look_;
  Asset<Material> material_;
  bool unscaled_ = false, plays_at_once_ = true;
  double started_ = -1, stopped_ = -1;
};

}  // namespace engine
