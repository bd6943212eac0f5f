#include "frame/loading_hub_window.h"

#include "engine/world.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

void LoadingHubWindow::Show() {
  if (panel_)
    panel_->SetActive(true);
  else
    CreatePanel();
}

void LoadingHubWindow::Hide() {
  if (panel_) panel_->SetActive(false);
}

void LoadingHubWindow::CreatePanel() {
  using Pellmora::Asset::AssetManager;
  const auto panel = AssetManager::Instance().LoadAsset<engine::Template>(GameConfigs::GetUIPath("LoadingWindow"));
  const engine::Ref<engine::Object> canvas = engine::Find("Canvas");
  if (panel && canvas) panel_ = engine::Instantiate(panel->Root(), canvas);
}
