#pragma once

#include "engine/listed.h"
#include "engine/ui/rect.h"

namespace engine {

// What is below its object shows, and takes taps, only within its rectangle.
class Mask final : public RectPart<&Rect::Parts::mask> {
 public:
  void Fields(engine::Fields& f) override;            // showGraphic
  bool ShowGraphic() const { return show_graphic_; }  // off: the picture on the same object is not drawn

 private:
  bool show_graphic_ = true;
};

// A hole of its own size in everything that the mask above it shows; taps go through it, too.
class CutOut final : public Listed<CutOut> {};

}  // namespace engine
