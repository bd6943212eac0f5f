/*
 * Passes a widget's pointer events on to lists of handlers, so a widget can react without a class
 * of its own.
 */
#pragma once

#include "engine/ui/pointer_target.h"

namespace engine {

// Callbacks for what the pointer does to any widget.
//   widget->GetOrAdd<PointerEvents>()->OnDown([this](const PointerEvent&) { Select(); });
class PointerEvents final : public PointerTarget {
 public:
  using Call = std::function<void(const PointerEvent&)>;
  void OnDown(Call call) { down_.Add(std::move(call)); }
  void OnClick(Call call) { click_.Add(std::move(call)); }
  void OnDrag(Call call) { drag_.Add(std::move(call)); }
  void Clear();

  // Drags are wanted only once a handler for them has been added; until then one can go to a
  // widget above.
  bool WantsDrag() const override { return !drag_.Empty(); }
  void OnPointerDown(const PointerEvent& event) override { down_.Run(*this, "OnDown", event); }
  void OnPointerClick(const PointerEvent& event) override { click_.Run(*this, "OnClick", event); }
  void OnDrag(const PointerEvent& event) override { drag_.Run(*this, "OnDrag", event); }

 private:
  Callbacks<const PointerEvent&> down_, click_, drag_;
};

}  // namespace engine
