#pragma once

#include "engine/ui/pointer_target.h"

namespace engine {

class Button final : public PointerTarget {
 public:
  void Fields(engine::Fields& f) override;  // interactable

  // With an owner the handler ends when that does.
  void OnClick(std::function<void()> call, Ref<Component> owner = {}) { clicks_.Add(std::move(call), owner); }
  void ClearClicks() { clicks_.Clear(); }
  void Click();  // as a tap would: nothing while it is not interactable or its picture lets taps through

  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);

  bool Selectable() const override { return true; }
  void OnPointerDown(const PointerEvent&) override { SetPressed(true); }
  void OnPointerUp(const PointerEvent&) override { SetPressed(false); }
  void OnPointerExit(const PointerEvent&) override { SetPressed(false); }
  void OnPointerClick(const PointerEvent&) override { Click(); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  void SetPressed(bool pressed);
  void ShowState();

  bool interactable_ = true;
  bool pressed_ = false;
  Callbacks<> clicks_;
};

}  // namespace engine
