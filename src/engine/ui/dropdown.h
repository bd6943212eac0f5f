#pragma once

#include "engine/ui/pointer_target.h"
#include "engine/ui/text.h"

namespace engine {

// Shows one of several texts; a tap opens the list of all.
class Dropdown final : public PointerTarget {
 public:
  void Fields(engine::Fields& f) override;  // options, value, label, interactable
  void OnCreate() override;
  void OnDisable() override;

  const std::vector<std::string>& Options() const { return options_; }
  void ClearOptions();
  void AddOptions(const std::vector<std::string>& options);
  int Value() const { return value_; }  // index; 0 also when there are no options
  void SetValue(int index);             // kept within the options; calls the handlers when it changes
  void OnChange(std::function<void(int)> call, Ref<Component> owner = {}) { changes_.Add(std::move(call), owner); }
  bool Open() const { return static_cast<bool>(list_); }

  bool Selectable() const override { return interactable_; }
  void OnPointerClick(const PointerEvent&) override;
  void OnSelected(bool selected) override;

 private:
  void OpenList();
  void AddRow(Ref<Object> content, int index, Vec2 size);
  void CloseList();
  void Show();

  std::vector<std::string> options_;
  int value_ = 0;
  Ref<Text> label_;
  Ref<Object> list_;
  bool interactable_ = true;
  Callbacks<int> changes_;
};

}  // namespace engine
