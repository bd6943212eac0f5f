/*
 * Each click flips the state while the toggle is interactable; SetOn stores it and updates the
 * mark before running the handlers, so they find both current.
 */
#include "engine/ui/toggle.h"

namespace engine {

ENGINE_COMPONENT(Toggle);

void Toggle::Fields(engine::Fields& f) {
  f("on", on_);
  f("mark", mark_);
  f("interactable", interactable_);
}

void Toggle::OnCreate() {
  PointerTarget::OnCreate();
  if (mark_) mark_->SetActive(on_);
}

void Toggle::SetOn(bool on) {
  if (on_ == on) return;
  on_ = on;
  if (mark_) mark_->SetActive(on);
  changes_.Run(*this, "OnChange", on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (interactable_) SetOn(!on_);
}

}  // namespace engine
