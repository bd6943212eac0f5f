/*
 * Objects that change a guest's surroundings in their constructor and undo it in their destructor,
 * so the scope of a local decides how long the change lasts. InSwimsuit builds on Unseen to swap
 * one figure for another.
 */
#include "guests/services/meanwhile.h"

#include "engine/drawing/mesh_renderer.h"
#include "guests/visits/custom_base.h"
#include "world/characters/ai_prefab_load.h"

namespace {

Ref<Object> Prefab(const std::string& name) {
  const auto effect = AIPrefabLoad::otherPref.find(name);
  return effect == AIPrefabLoad::otherPref.end() ? nullptr : effect->second;
}

}  // namespace

InHand::InHand(Ref<ActionBase> holder, std::vector<const char*> props) : holder_(holder), props_(std::move(props)) {
  std::erase_if(props_, [](const char* prop) { return *prop == '\0'; });  // unnamed pieces are clothes
  for (const char* prop : props_) holder_->Hold(prop, true);
}
InHand::~InHand() {
  // The holder may be gone before this object is.
  for (const char* prop : props_)
    if (holder_) holder_->Hold(prop, false);
}

Effect::Effect(const char* name, Vec3 place, Vec3 degrees) {
  if (const Ref<Object> prefab = Prefab(name)) object_ = Instantiate(prefab, place, engine::FromEuler(degrees));
}
Effect::Effect(Ref<Object> parent, const char* name, Vec3 place) {
  const Ref<Object> prefab = Prefab(name);
  if (!prefab) return;
  object_ = Instantiate(prefab, parent);
  object_->SetLocalPosition(place);
}
Effect::~Effect() {
  if (object_) Destroy(object_);
}

Unseen::Unseen(Ref<Object> figure) : parts_(figure->GetAllInChildren<engine::MeshRenderer>()) {
  // Keeps just the parts that are visible now, so that the destructor doesn't reveal any that were
  // hidden before.
  std::erase_if(parts_, [](const auto& part) { return !part->Enabled(); });
  for (const auto& part : parts_) part->SetEnabled(false);
}
Unseen::~Unseen() {
  for (const auto& part : parts_)
    if (part) part->SetEnabled(true);
}

// The body is hidden before the suit is created under the same object; the other way round, Unseen
// would hide the suit as well.
InSwimsuit::InSwimsuit(Ref<CustomBase> guest) : guest_(guest), body_(guest->object()) {
  if (const Ref<Object> prefab = guest->Swimsuit()) suit_ = Instantiate(prefab, guest->object());
  guest->SetFigure(suit_);
}
InSwimsuit::~InSwimsuit() {
  if (suit_) Destroy(suit_);
  if (guest_) guest_->SetFigure(guest_->object());
}
