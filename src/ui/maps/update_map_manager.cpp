#include "ui/maps/update_map_manager.h"

#include "engine/ui.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/loading_hub_window.h"
#include "frame/reports.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/updates/download_progress.h"
#include "frame/updates/update_manager.h"
#include "net/socket_manager.h"
#include "net/socket_message.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/main_screen/service_up_manage.h"

using engine::Button;
using engine::Text;

namespace {

// Maps of the limited-time activity; they are entered by the activity's id.
constexpr int kLastRegularMap = 99;

}  // namespace

void UpdateMapManager::ChangeScene(const std::string& mapId) {
  m_mapId = mapId;
  if (GameConfigs::LoadAssetMode != AssetLoadMode::AssetBundler) {
    UpdateFinish();
    return;
  }
  if (IsDownloading && m_uiPanel) {  // else the download has ended with its scene
    ServiceUpManage::instance->HideDownloadWindow();
    return;
  }
  IsDownloading = false;
  LoadingHubWindow::Instance().Show();
  UpdateManager::Instance().CheckLevelAssets(mapId, [this](float size) {
    LoadingHubWindow::Instance().Hide();
    if (size > 0) ShowAssetUI(size);
    if (size == 0) UpdateFinish();
  });
}

void UpdateMapManager::ShowAssetUI(float size) {
  if (!m_uiPanel) {
    CreatePanel();
  } else {
    m_uiPanel->SetActive(true);
    ShowButtons(false);
  }
  m_uiPanel->Find("Text_size")->Get<Text>()->SetText(fmt::format("{:.2f}M", size));
  Listen();
}

void UpdateMapManager::CreatePanel() {
  m_uiPanel = Pellmora::Asset::AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("DownloadMapWindow"));
  m_uiPanel->SetActive(true);
  m_uiPanel->SetParent(Find("Canvas"), Keep::Local);
  if (LocalizationManager::Instance().LanguageName() != LocalizationManager::LANGUAGE_CHINESE) {
    m_uiPanel->Find("Image_title_cn")->SetActive(false);
    m_uiPanel->Find("Image_title_en")->SetActive(true);
  }
  m_uiPanel->Find("Button_ok")->Get<Button>()->OnClick([this] { DownloadAsset(); });
  for (const char* close : {"Button_close", "Button_cancle"})
    m_uiPanel->Find(close)->Get<Button>()->OnClick([this] { CloseAssetUI(); });
}

void UpdateMapManager::ShowButtons(bool downloading) {
  m_uiPanel->Find("Button_ok")->SetActive(!downloading);
  m_uiPanel->Find("Button_close")->SetActive(!downloading);
  m_uiPanel->Find("Loading")->SetActive(downloading);
  m_uiPanel->Find("Button_cancle")->SetActive(downloading);
}

void UpdateMapManager::Listen() {
  StopListening();
  On("Msg_DownloadProgress", [this](const Values& args) {
    if (args.size() > 3) UpdateProgress(args[1].ToText(), args[2].ToText(), args[3].As<int>());
  });
  On("Msg_DownloadFinish", [this](const Values&) { UpdateFinish(); });
}

void UpdateMapManager::DownloadAsset() {
  IsDownloading = true;
  downloadedMapId_ = m_mapId;
  ShowButtons(true);
  UpdateManager::Instance().StartDownload();
}

void UpdateMapManager::CloseAssetUI() {
  if (m_uiPanel) m_uiPanel->SetActive(false);
  StopListening();
  if (IsDownloading) ServiceUpManage::instance->ShowDownloadWindow();
}

void UpdateMapManager::ResumeUI() {
  if (!m_uiPanel) return;
  m_uiPanel->SetActive(true);
  Listen();
}

void UpdateMapManager::UpdateProgress(const std::string& curSize, const std::string& totalSize, int speed) {
  const DownloadProgress progress(curSize, totalSize, speed);
  m_uiPanel->Find("Loading/Text")->Get<Text>()->SetText(progress.Text());
  m_uiPanel->Find("Loading/Slider")->Get<engine::Slider>()->SetValue(progress.Part());
}

void UpdateMapManager::UpdateFinish() {
  LogInfo("UpdateFinish updateMap");
  const bool downloaded = std::exchange(IsDownloading, false);
  StopListening();
  if (downloaded && downloadedMapId_ != m_mapId) {
    ChangeScene(m_mapId);  // another map was picked meanwhile: its files are still to be looked at
  } else {
    SendRequest();
  }
}

void UpdateMapManager::SendRequest() {
  GlobalDataManater& player = GlobalDataManater::Instance();
  player.PrevMapId = player.m_mapId;
  const bool unlocked = player.GetMapData(m_mapId)->IsUnLock;
  SocketManager& server = *SocketManager::instance;
  if (ToInt(m_mapId) > kLastRegularMap) {
    const std::string activity = std::to_string(ServiceUpManage::instance->curActivity);
    server.SendMsg(
        {unlocked ? SocketMessage::Net_activityOpenScene : SocketMessage::Net_activityUnlockScene, activity});
  } else {
    server.SendMsg({unlocked ? SocketMessage::Net_changeMap : SocketMessage::Net_unlockMap, m_mapId});
    if (unlocked && m_mapId == "4") TrackEvent("Goto_luxurycruise");
    if (unlocked && m_mapId == "2") TrackEvent("Goto_villa");
  }
  if (unlocked) return;
  const std::string name = Row("Scene", m_mapId).Text("name");
  TrackEvent("gameplay_scenario",
             {{"scenarioname", LocalizationManager::Instance().GetExcelValue("Launguage", "name", name)}});
  TrackEvent("mapUnlock");
}
