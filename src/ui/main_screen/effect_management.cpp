#include "ui/main_screen/effect_management.h"

#include "engine/drawing/rendering.h"
#include "engine/motion/tween.h"
#include "engine/world.h"
#include "frame/object_pool_manager.h"
#include "ui/main_screen/service_up_manage.h"

using engine::Object;
using engine::Ref;
using engine::Vec3;

ENGINE_COMPONENT(EffectManagement);

namespace {

constexpr float kFlightSeconds = 1;

}  // namespace

void EffectManagement::GameEffectInit(const Effects& effectPre, Ref<Object> canvas, Vec3 to, Vec3 from) {
  if (!templates[start]) templates = effectPre;
  engine::KillTweens(effects[flight]);
  curCanvas = canvas;
  endVec = to;
  startVec = from;
  Show(start);
  stage = Stage::starting;
}

void EffectManagement::OnFrame() {
  switch (stage) {
    case Stage::starting:
      return Fly();
    case Stage::landed:
      return ShowEnd();
    case Stage::ending:
      if (particleSystem && !particleSystem->Playing()) End();
      return;
    default:
      return;
  }
}

Ref<Object> EffectManagement::Show(Part part) {
  Ref<Object>& effect = effects[part];
  if (effect) {
    effect->SetActive(false);  // it may still play when a flight begins anew
    effect->SetLocalPosition(Vec3(0));
    effect->SetActive(true);
  } else {
    effect = engine::Instantiate(templates[part], curCanvas);
  }
  const Vec3 place = part == end ? endVec : startVec;
  if (part == end || place != Vec3(0)) effect->SetPosition(place);
  particleSystem = effect->Child(0)->Get<engine::ParticleSystem>();
  return effect;
}

void EffectManagement::Fly() {
  stage = Stage::flying;
  const Ref<EffectManagement> self = this;
  engine::Tween::Move(Show(flight), endVec, kFlightSeconds).OnDone([self] {
    if (self) self->Land();
  });
}

void EffectManagement::Land() {
  effects[flight]->SetActive(false);
  stage = Stage::landed;
  ServiceUpManage::instance->EffectMoveEndDataRestore(effectType, originalVal, targetVal);
}

void EffectManagement::ShowEnd() {
  stage = Stage::ending;
  Show(end);
}

void EffectManagement::End() {
  stage = Stage::idle;
  effects[end]->SetActive(false);
  effects[start]->SetActive(false);
  ObjectPoolManager::Instance().Recycle(object());
}
