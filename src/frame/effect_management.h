#pragma once

#include <vector>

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

  // `effectPre`: templates of the start, flight and end effect, read on the first flight only. World points; a zero
  // start leaves the effects where the canvas puts them.
  void GameEffectInit(const std::vector<engine::Ref<engine::Object>>& effectPre, engine::Ref<engine::Object> curCanvas,
                      engine::Vec3 endVec, engine::Vec3 startVec);

  void OnFrame() override;
  void Fields(engine::Fields& f) override;

 private:
  enum class Stage { idle = -1, starting, flying, landed, ending };
  engine::Ref<engine::Object> ShowStage(engine::Ref<engine::Object>& effect);
  void Fly();
  void Land();
  void ShowEnd();
  void End();

  engine::Ref<engine::Object> startEffectTf, moveEffectTf, endEffectTf;  // templates first, then the copies
  engine::Ref<engine::Object> curCanvas;
  engine::Ref<engine::ParticleSystem> particleSystem;
  engine::Vec3 startVec{0}, endVec{0};
  Stage stage = Stage::idle;
  bool isInit = false;
};
