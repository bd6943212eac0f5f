#pragma once

#include <random>
#include <unordered_map>
#include <vector>

#include "engine/drawing/rendering.h"

namespace display {

// One small picture of an effect, as it stands now in the world.
struct Particle {
  engine::Vec3 at{0};
  float size = 0;
  float turn = 0;  // radians, counterclockwise
  engine::Color color;
};

// Where the particles of every effect are: each flies on from where its effect was when it began.
class Particles {
 public:
  // Good until the next call.
  const std::vector<Particle>& Find(const engine::ParticleSystem& effect);
  void EndFrame();  // forgets effects that nobody asked for in this frame

 private:
  struct Flight {
    double born;  // age of the effect
    float life;
    engine::Vec3 from, speed;
    float size, turn, spin;
  };
  struct Cloud {
    double age = 0;  // up to which particles were born
    long next = 0;   // number of the next one that `rate` brings
    long round = 0;  // the next burst
    bool seen = true;
    std::vector<Flight> flying;
  };

  void Bear(Cloud& cloud, const engine::ParticleSystem& effect);
  Flight Begin(const engine::ParticleSystem& effect, double born);
  float Between(engine::Vec2 range) { return range.x + (range.y - range.x) * share_(random_); }

  std::unordered_map<const engine::ParticleSystem*, Cloud> clouds_;
  std::vector<Particle> shown_;
  std::minstd_rand random_;  // not the game's, whose numbers must not depend on what is drawn
  std::uniform_real_distribution<float> share_{0, 1};
};

}  // namespace display
