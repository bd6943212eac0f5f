/*
 * Ends an effect in two ways: its own object some seconds after the start, or the parent at once
 * when a clip event asks.
 */
#include "frame/effects/effect_auto_kill.h"

#include "engine/fields.h"
#include "engine/world.h"

ENGINE_COMPONENT(EffectAutoKill);

void EffectAutoKill::Fields(engine::Fields& f) { f("killDelay", killDelay); }

void EffectAutoKill::OnStart() { AutoKill(killDelay); }

void EffectAutoKill::AutoKill(float seconds) { engine::Destroy(object(), seconds); }

void EffectAutoKill::AutoKill() { engine::Destroy(object()->Parent()); }

void EffectAutoKill::OnClipEvent(const std::string& name) {
  if (name == "AutoKill") AutoKill();
}
