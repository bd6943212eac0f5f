#include "devtools/editor/editor_panel.h"

#include "engine/ui/button.h"
#include "frame/tables/cs_extensions.h"

void EditorPanel::OnStart() {
  SetRoot(object());
  for (Ref<engine::Button> button : object()->GetAllInChildren<engine::Button>(true)) {
    const std::string& name = button->object()->Name();
    if (name.starts_with("Btn_")) button->OnClick([this, name] { BtnListener(name); });
  }
}

void EditorPanel::BtnListener(const std::string& name) {
  ButtonManager::Broadcast(type_, CSExtensions::StringToEnum<BtnName>(name),
                           CallBack(this, &EditorPanel::BtnClickCallback));
}

void EditorPanel::BtnClickCallback(BtnName value) { LogInfo("接收到按钮回调:{}", CSExtensions::EnumToString(value)); }
