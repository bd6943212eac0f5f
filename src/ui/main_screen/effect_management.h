#pragma once

#include <array>

#include "engine/component.h"

namespace engine {
class ParticleSystem;
}

// Flies a reward from a point of the screen to its counter, in three effects: start, flight and end. Comes from the
// pool and goes back to it at the end.
class EffectManagement : public engine::Component {
 public:
  int effectType = 0;  // the counter: 0 cash, 1 diamonds, 2 gold
  float originalVal = 0, targetVal = 0;

  using Effects = std::array<engine::Ref<engine::Object>, 3>;  // start, flight, end

  // `effectPre`: templates, copied on the first flight only. World points; a zero start leaves the effects where the
  // canvas puts them.
  void GameEffectInit(const Effects& effectPre, engine::Ref<engine::Object> curCanvas, engine::Vec3 endVec,
                      engine::Vec3 startVec);

  void OnFrame() override;

 private:
  enum class Stage { idle = -1, starting, flying, landed, ending };
  enum Part { start, flight, end };
  engine::Ref<engine::Object> Show(Part part);
  void Fly();
  void Land();
  void ShowEnd();
  void End();

  Effects templates_, effects_;  // by Part; the effects stay under the canvas
  engine::Ref<engine::Object> cur_canvas_;
  engine::Ref<engine::ParticleSystem> particle_system_;  // of the part that was shown last
  engine::Vec3 start_vec_{0}, end_vec_{0};
  Stage stage_ = Stage::idle;
};
