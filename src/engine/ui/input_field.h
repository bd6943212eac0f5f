#pragma once

#include "engine/input/input.h"
#include "engine/ui/pointer_target.h"
#include "engine/ui/text.h"

namespace engine {

// One line of text that the player can edit once the field is selected. The press that selects it marks the whole text,
// and what is typed takes its place; so does Ctrl+A. The next press, or an arrow, only moves the caret.
class InputField final : public PointerTarget {
 public:
  void Fields(engine::Fields& f) override;  // text, limit, label, hint, interactable
  void OnCreate() override;
  void OnDisable() override;

  const std::string& GetText() const { return text_; }
  void SetText(std::string text);  // cut to the limit; calls the handlers when it changes
  void OnChange(std::function<void(const std::string&)> call, Ref<Component> owner = {}) {
    changes_.Add(std::move(call), owner);
  }

  bool Selectable() const override { return interactable_; }
  void OnSelected(bool selected) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnKeys() override;

 private:
  void Replace(size_t from, size_t to, std::string_view with);
  void Mark(bool all);
  void Move(size_t to);
  void Show();

  std::string text_;
  int limit_ = 0;
  Ref<Text> label_;
  Ref<Object> hint_;  // shown while there is no text
  Ref<Object> caret_;
  size_t cursor_ = 0;         // in bytes
  bool marked_ = false;       // the whole text
  bool just_chosen_ = false;  // by the press that isn't over yet
  bool interactable_ = true;
  Callbacks<const std::string&> changes_;
};

}  // namespace engine
