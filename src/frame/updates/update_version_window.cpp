/*
 * Fills the update window with localized texts and wires its two buttons: one opens the address in
 * GameConfigs::ResServerUrl, the other quits.
 */
#include "frame/updates/update_version_window.h"

#include "engine/engine.h"
#include "engine/ui.h"
#include "frame/game_configs.h"
#include "frame/tables/localization_manager.h"

ENGINE_COMPONENT(UpdateVersionWindow);

using engine::Button;
using engine::Text;

void UpdateVersionWindow::OnStart() {
  Child("Button_ok")->Get<Button>()->OnClick([this] { OkCallback(); }, this);
  Child("Button_cancle")->Get<Button>()->OnClick([this] { CancleCallback(); }, this);
  // The Chinese title is a picture of its own, swapped in here; for other languages both pictures
  // keep the state they were loaded with.
  if (LocalizationManager::Instance().LanguageName() == LocalizationManager::LANGUAGE_CHINESE) {
    Child("Image_title")->SetActive(false);
    Child("Image_title_cn")->SetActive(true);
  }
  Child("Text_msg")->Get<Text>()->SetText(UIText("VersionUpdateText"));
  Child("Button_ok/Text")->Get<Text>()->SetText(UIText("TurnTableBtnText"));
  Child("Button_cancle/Text")->Get<Text>()->SetText(UIText("cancelText"));
}

void UpdateVersionWindow::OkCallback() { engine::Engine::OpenAddress(GameConfigs::ResServerUrl); }

void UpdateVersionWindow::CancleCallback() { engine::Engine::Quit(); }
