#pragma once

#include <functional>

#include "engine/names.h"
#include "engine/ui/pointer_target.h"

// Tells a tap on its widget from a press that is held. A hold ends in a tap, too, when it is let go there.
class UILongPressEvent final : public engine::PointerTarget {
 public:
  float Ping = 1;  // seconds after which a press is held
  std::function<void()> ClickCallBack, LongPressCallBack;

  void Fields(engine::Fields& f) override;
  void OnPointerDown(const engine::PointerEvent&) override { held_ = 0; }
  void OnPointerUp(const engine::PointerEvent&) override { held_ = kNotPressed; }
  void OnPointerExit(const engine::PointerEvent&) override { held_ = kNotPressed; }
  void OnPointerClick(const engine::PointerEvent&) override;
  void OnFrame() override;

 private:
  static constexpr float kNotPressed = -1;
  float held_ = kNotPressed;  // seconds
};
