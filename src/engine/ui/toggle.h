#pragma once

#include "engine/ui/pointer_target.h"

namespace engine {

class Toggle final : public PointerTarget {
 public:
  void Fields(engine::Fields& f) override;  // on, mark, interactable
  void OnCreate() override;

  bool On() const { return on_; }
  void SetOn(bool on);  // calls the handlers when it changes
  void OnChange(std::function<void(bool)> call, Ref<Component> owner = {}) { changes_.Add(std::move(call), owner); }
  void SetInteractable(bool interactable) { interactable_ = interactable; }

  bool Selectable() const override { return true; }
  void OnPointerClick(const PointerEvent&) override;

 private:
  bool on_ = false, interactable_ = true;
  Ref<Object> mark_;  // shown while it is on
  Callbacks<bool> changes_;
};

}  // namespace engine
