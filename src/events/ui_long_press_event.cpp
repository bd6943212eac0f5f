/*
 * Turns pointer events into a tap callback and, by adding up frame time, a callback for holding.
 */
#include "events/ui_long_press_event.h"

#include "engine/clock.h"
#include "engine/fields.h"

ENGINE_COMPONENT(UILongPressEvent);

void UILongPressEvent::Fields(engine::Fields& f) { f("Ping", Ping); }

void UILongPressEvent::OnPointerClick(const engine::PointerEvent&) {
  if (ClickCallBack) ClickCallBack();
}

void UILongPressEvent::OnFrame() {
  if (held_ == kNotPressed || (held_ += Time::Delta()) < Ping) return;
  // Cleared before the callback, so one hold fires only once.
  held_ = kNotPressed;
  if (LongPressCallBack) LongPressCallBack();
}
