/*
 * Steps one pooled reward flight through its stages. GameEffectInit shows the start effect, the
 * next frame begins the one-second flight, and its tween calls Land, which tells ServiceUpManage
 * so that the counter takes the gain in. A later frame shows the end effect, and when its
 * particles stop the object returns to the pool, with its effects kept for reuse.
 */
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
  if (!templates_[start]) templates_ = effectPre;
  // Otherwise the tween of an earlier flight could land this new one too soon.
  engine::KillTweens(effects_[flight]);
  cur_canvas_ = canvas;
  end_vec_ = to;
  start_vec_ = from;
  Show(start);
  stage_ = Stage::starting;
}

void EffectManagement::OnFrame() {
  switch (stage_) {
    case Stage::starting:
      return Fly();
    case Stage::landed:
      return ShowEnd();
    case Stage::ending:
      if (particle_system_ && !particle_system_->Playing()) End();
      return;
    default:
      return;
  }
}

Ref<Object> EffectManagement::Show(Part part) {
  Ref<Object>& effect = effects_[part];
  if (effect) {
    effect->SetActive(false);  // it may still play when a flight begins anew
    effect->SetLocalPosition(Vec3(0));
    effect->SetActive(true);
  } else {
    effect = engine::Instantiate(templates_[part], cur_canvas_);
  }
  const Vec3 place = part == end ? end_vec_ : start_vec_;
  // Only start and flight heed the zero that means no given point; the end is always placed.
  if (part == end || place != Vec3(0)) effect->SetPosition(place);
  particle_system_ = effect->Child(0)->Get<engine::ParticleSystem>();
  return effect;
}

void EffectManagement::Fly() {
  stage_ = Stage::flying;
  const Ref<EffectManagement> self = this;
  engine::Tween::Move(Show(flight), end_vec_, kFlightSeconds).OnDone([self] {
    // The tween may outlast this component, which `self` then shows by being empty.
    if (self) self->Land();
  });
}

void EffectManagement::Land() {
  effects_[flight]->SetActive(false);
  stage_ = Stage::landed;
  ServiceUpManage::instance->EffectMoveEndDataRestore(effectType, originalVal, targetVal);
}

void EffectManagement::ShowEnd() {
  stage_ = Stage::ending;
  Show(end);
}

void EffectManagement::End() {
  stage_ = Stage::idle;
  effects_[end]->SetActive(false);
  effects_[start]->SetActive(false);
  ObjectPoolManager::Instance().Recycle(object());
}
