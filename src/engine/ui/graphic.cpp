/*
 * Holds what pictures and texts share: their fields, a warning when two claim one rectangle, and
 * the notice that their own length may have changed.
 */
#include "engine/ui/graphic.h"

#include "engine/log.h"

namespace engine {

ENGINE_COMPONENT(Outline);

void Graphic::Fields(engine::Fields& f) {
  f("color", color_);
  f("takesTaps", takes_taps_);
  f("material", material_);
}

void Graphic::OnCreate() {
  if (const Rect* rect = OwnRect(); rect && rect->On().graphic)
    LogWarning("{}: hides the other picture of its object", Where("OnCreate"));
  RectPart::OnCreate();
}

// A graphic that isn't the one its rectangle shows must not disturb the layout.
void Graphic::LookChanged() {
  if (Rect* rect = OwnRect(); rect && rect->On().graphic == this) rect->ContentChanged();
}

void Outline::Fields(engine::Fields& f) {
  f("color", color_);
  f("width", width_);
}

}  // namespace engine
