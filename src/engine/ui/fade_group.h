#pragma once

#include "engine/ui/rect.h"

namespace engine {

// Lets everything on and below its object fade together. Invisible widgets still take taps unless told otherwise.
class FadeGroup final : public RectPart<&Rect::Parts::fade> {
 public:
  void Fields(engine::Fields& f) override;  // alpha, takesTaps
  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  bool TakesTaps() const { return takes_taps_; }
  void SetTakesTaps(bool takes_taps) { takes_taps_ = takes_taps; }

 private:
  float alpha_ = 1;
  bool takes_taps_ = true;
};

}  // namespace engine
