/*
 * Replays the particles under "EFF_xishui" from a clip event. OnCreate collects them and adds the
 * event "Restart" to the clips with "xishui" in their name; OnClipEvent passes it on to Restart.
 */
#include "spare/effect_play_animation.h"

#include "engine/drawing/rendering.h"
#include "engine/log.h"
#include "engine/motion/animator.h"

using engine::ParticleSystem;
using engine::Ref;

ENGINE_COMPONENT(EffectPlayAnimation);

void EffectPlayAnimation::OnCreate() {
  particle_systems_ = Child("EFF_xishui")->GetAllInChildren<ParticleSystem>();
  for (const auto& state : Get<engine::Animator>()->Controller()->States()) {
    engine::LogInfo("EffectPlayAnimation:{}", state.clip->name);
    // The clip is shared with other copies of the effect and keeps the event for them.
    if (state.clip->name.find("xishui") != std::string::npos) state.clip->AddEvent(0.05f, "Restart");
  }
}

void EffectPlayAnimation::OnClipEvent(const std::string& name) {
  if (name == "Restart") Restart();
}

void EffectPlayAnimation::Restart() {
  for (Ref<ParticleSystem> particles : particle_systems_) {
    // The list is made once in OnCreate, so a system may be gone by now.
    if (!particles) continue;
    particles->Rewind();
    particles->Play();
  }
}
