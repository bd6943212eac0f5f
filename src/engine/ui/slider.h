#pragma once

#include "engine/ui/image.h"
#include "engine/ui/pointer_target.h"

namespace engine {

// A value between two ends, shown as the filled part of a bar. With a handle it can be dragged; a bar without one only
// shows its value.
class Slider final : public PointerTarget {
 public:
  void Fields(engine::Fields& f) override;  // value, min, max, fill, handle, interactable
  void OnCreate() override;

  float Value() const { return value_; }
  void SetValue(float value);  // kept between the ends; calls the handlers when it changes
  float Max() const { return max_; }
  void OnChange(std::function<void(float)> call, Ref<Component> owner = {}) { changes_.Add(std::move(call), owner); }
  void SetInteractable(bool interactable) { interactable_ = interactable; }

  bool WantsPress() const override { return interactable_ && handle_; }
  bool WantsDrag() const override { return WantsPress(); }
  bool Selectable() const override { return WantsPress(); }
  void OnPointerDown(const PointerEvent& event) override { Follow(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }

 private:
  void Follow(const PointerEvent& event);
  void Show();

  float value_ = 0, min_ = 0, max_ = 1;
  bool interactable_ = true;
  Ref<Image> fill_;
  Ref<Rect> handle_;
  Callbacks<float> changes_;
};

}  // namespace engine
