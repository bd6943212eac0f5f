#pragma once

#include "devtools/editor/button_manager.h"
#include "engine/names.h"
#include "ui/widgets.h"

// A panel of the editor: its buttons have the names of BtnName members and go out on the bus.
class EditorPanel : public Component, public Widgets {
 public:
  void OnStart() override;
  void BtnListener(const std::string& name);
  void BtnClickCallback(BtnName value);

 protected:
  explicit EditorPanel(BtnType type) : type_(type) {}

 private:
  BtnType type_;
};
