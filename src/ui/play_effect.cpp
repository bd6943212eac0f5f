/*
 * Copies an effect onto a widget, or onto "Canvas" without one, and schedules its removal.
 */
#include "ui/play_effect.h"

#include "frame/copy.h"

Ref<Object> PlayEffect(const std::string& name, Ref<Object> widget, float seconds) {
  if (!widget) widget = Find("Canvas");
  const Ref<Object> made = widget ? Copy(name, widget) : nullptr;
  if (made) Destroy(made, seconds);
  return made;
}
