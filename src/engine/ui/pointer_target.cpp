/*
 * Counts the enabled pointer targets on the object's rectangle.
 */
#include "engine/ui/pointer_target.h"

#include "engine/ui/text.h"

namespace engine {

void PointerTarget::OnCreate() {
  if (Ref<Text> text = Get<Text>()) text->SetTakesTaps(true);  // others let taps through
}

void PointerTarget::OnEnable() { ++object()->GetOrAdd<Rect>()->On().targets; }
// An override must call this, or the count stays too high.
void PointerTarget::OnDisable() {
  if (Rect* rect = Rect::Of(object())) --rect->On().targets;
}

}  // namespace engine
