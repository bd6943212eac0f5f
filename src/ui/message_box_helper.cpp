/*
 * Creates the message box on first use and passes calls on to it. If the canvas or the panel is
 * missing, Init leaves m_messageBox empty, Show drops the message without calling either callback,
 * and the next Show tries again.
 */
#include "ui/message_box_helper.h"

#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

void MessageBoxHelper::Init() {
  using Pellmora::Asset::AssetManager;
  const Ref<Object> canvas = Find("Canvas");
  if (!canvas) return;
  const Ref<Object> panel = AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("MessageBox"));
  if (!panel) return;
  // Hidden before it joins the canvas, so that it does not flash up.
  panel->SetActive(false);
  panel->SetParent(canvas, Keep::Local);
  m_messageBox = panel->Get<MessageBox>();
  m_messageBox->Init();
}

void MessageBoxHelper::Show(const std::string& msg, const std::string& title, MessageBox::Callback ok,
                            MessageBox::Callback cancel) {
  if (!m_messageBox) Init();
  if (m_messageBox) m_messageBox->Show(msg, title, std::move(ok), std::move(cancel));
}

void MessageBoxHelper::Hide() {
  if (m_messageBox) m_messageBox->Hide();
}

bool MessageBoxHelper::Shown() const { return m_messageBox && m_messageBox->object()->Active(); }
