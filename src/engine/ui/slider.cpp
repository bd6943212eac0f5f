/*
 * Turns a press or drag on the bar into a value, and the value into the fill and the handle's
 * place. Pointer and code both go through SetValue, which calls the handlers only on a change.
 */
#include "engine/ui/slider.h"

#include <algorithm>

#include "engine/ui/canvas.h"

namespace engine {

ENGINE_COMPONENT(Slider);

void Slider::Fields(engine::Fields& f) {
  f("value", value_);
  f("min", min_);
  f("max", max_);
  f("fill", fill_);
  f("handle", handle_);
  f("interactable", interactable_);
}

void Slider::OnCreate() {
  PointerTarget::OnCreate();
  Show();
}

void Slider::SetValue(float value) {
  // The inner max keeps the bounds in order, as clamp requires.
  value = std::clamp(value, min_, std::max(min_, max_));
  if (value_ == value) return;
  value_ = value;
  Show();
  changes_.Run(*this, "OnChange", value);
}

void Slider::Show() {
  // With ends 0 and 200, a value of 50 gives 0.25.
  const float part = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
  if (fill_) fill_->SetFillAmount(part);
  if (handle_) handle_->SetAnchors({part, handle_->AnchorMin().y}, {part, handle_->AnchorMax().y});
}

void Slider::Follow(const PointerEvent& event) {
  const Ref<Rect> bar = Get<Rect>();
  const Area area = bar->Area();
  if (area.Size().x <= 0) return;
  const float part = (Canvas::ScreenToLocal(event.position, bar).x - area.min.x) / area.Size().x;
  SetValue(min_ + std::clamp(part, 0.0f, 1.0f) * (max_ - min_));
}

}  // namespace engine
