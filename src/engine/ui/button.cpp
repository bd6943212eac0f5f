/*
 * Runs the click handlers and shows the button's state as a tint on its rectangle, which colours
 * the graphic there. Each change of state goes through ShowState().
 */
#include "engine/ui/button.h"

#include "engine/ui/graphic.h"

namespace engine {

ENGINE_COMPONENT(Button);

void Button::Fields(engine::Fields& f) { f("interactable", interactable_); }

void Button::OnEnable() {
  PointerTarget::OnEnable();
  ShowState();
}

void Button::OnDisable() {
  PointerTarget::OnDisable();
  // Otherwise it could still look pressed when shown again.
  SetPressed(false);
}

void Button::Click() {
  const Ref<Graphic> picture = Get<Graphic>();
  // A button without a picture can be clicked too.
  if (!interactable_ || !ActiveInScene() || (picture && !picture->TakesTaps())) return;
  clicks_.Run(*this, "OnClick");
}

void Button::SetInteractable(bool interactable) {
  interactable_ = interactable;
  ShowState();
}

void Button::SetPressed(bool pressed) {
  pressed_ = pressed;
  ShowState();
}

void Button::ShowState() {
  // Being off outweighs being pressed.
  constexpr Color kPlain, kPressed{0.78f, 0.78f, 0.78f, 1}, kOff{0.78f, 0.78f, 0.78f, 0.5f};
  if (Rect* rect = Rect::Of(object())) rect->On().tint = !interactable_ ? kOff : pressed_ ? kPressed : kPlain;
}

}  // namespace engine
