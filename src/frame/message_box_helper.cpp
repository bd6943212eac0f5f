#include "frame/message_box_helper.h"

#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

void MessageBoxHelper::Init() {
  using Pellmora::Asset::AssetManager;
  const Ref<Object> canvas = Find("Canvas");
  if (!canvas) return;
  const Ref<Object> panel = AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("MessageBox"));
  if (!panel) return;
  panel->SetActive(false);
  panel->SetParent(canvas, Keep::Local);
  message_box_ = panel->Get<MessageBox>();
  message_box_->Init();
}

void MessageBoxHelper::Show(const std::string& msg, const std::string& title, MessageBox::Callback ok,
                            MessageBox::Callback cancel) {
  if (!message_box_) Init();
  if (message_box_) message_box_->Show(msg, title, std::move(ok), std::move(cancel));
}

void MessageBoxHelper::Hide() {
  if (message_box_) message_box_->Hide();
}

bool MessageBoxHelper::Shown() const { return message_box_ && message_box_->object()->Active(); }
