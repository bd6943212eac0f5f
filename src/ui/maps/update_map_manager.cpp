/*
 * Takes the player from a choice of map to the server request, with a download in between if
 * needed. ChangeScene asks for the size to fetch; above zero ShowAssetUI offers the download, and
 * at zero UpdateFinish goes on to SendRequest. map_id_ holds the latest choice and
 * downloaded_map_id_ the map being fetched, which may differ while a download runs. The dialog and
 * DownloadingWindow take turns listening for progress.
 */
#include "ui/maps/update_map_manager.h"

#include "engine/assets/settings.h"
#include "engine/ui.h"
#include "frame/copy.h"
#include "frame/game_configs.h"
#include "frame/loading_hub_window.h"
#include "frame/reports.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/updates/download_progress.h"
#include "frame/updates/update_manager.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/main_screen/service_up_manage.h"

using engine::Button;
using engine::Text;

namespace {

// Maps of the limited-time activity; they are entered by the activity's id.
constexpr int kLastRegularMap = 99;

}  // namespace

void UpdateMapManager::ChangeScene(const std::string& mapId) {
  map_id_ = mapId;
  if (GameConfigs::LoadAssetMode != AssetLoadMode::AssetBundler) {
    UpdateFinish();
    return;
  }
  // A choice during a download starts no second one; it only changes map_id_, which UpdateFinish
  // compares later.
  if (IsDownloading && ui_panel_) {  // else the download has ended with its scene
    ServiceUpManage::instance->HideDownloadWindow();
    return;
  }
  // Without the dialog a flag left set is stale; UpdateFinish would take it for a completed
  // download.
  IsDownloading = false;
  LoadingHubWindow::Instance().Show();
  UpdateManager::Instance().CheckLevelAssets(mapId, [this](float size) {
    LoadingHubWindow::Instance().Hide();
    // A negative size leads to neither step, and the player stays on the present map.
    if (size > 0) ShowAssetUI(size);
    if (size == 0) UpdateFinish();
  });
}

void UpdateMapManager::ShowAssetUI(float size) {
  if (!ui_panel_) {
    CreatePanel();
  } else {
    ui_panel_->SetActive(true);
    // A reused dialog may still show the progress bar of its last download.
    ShowButtons(false);
  }
  ui_panel_->Find("Text_size")->Get<Text>()->SetText(fmt::format("{:.2f}M", size));
  Listen();
}

void UpdateMapManager::CreatePanel() {
  ui_panel_ = Copy("DownloadMapWindow", Find("Canvas"));
  ui_panel_->SetActive(true);
  if (LocalizationManager::Instance().LanguageName() != LocalizationManager::LANGUAGE_CHINESE) {
    ui_panel_->Find("Image_title_cn")->SetActive(false);
    ui_panel_->Find("Image_title_en")->SetActive(true);
  }
  ui_panel_->Find("Button_ok")->Get<Button>()->OnClick([this] { DownloadAsset(); });
  for (const char* close : {"Button_close", "Button_cancle"})
    ui_panel_->Find(close)->Get<Button>()->OnClick([this] { CloseAssetUI(); });
}

void UpdateMapManager::ShowButtons(bool downloading) {
  ui_panel_->Find("Button_ok")->SetActive(!downloading);
  ui_panel_->Find("Button_close")->SetActive(!downloading);
  ui_panel_->Find("Loading")->SetActive(downloading);
  ui_panel_->Find("Button_cancle")->SetActive(downloading);
}

void UpdateMapManager::Listen() {
  // ShowAssetUI and ResumeUI can both get here for the same dialog; clearing first keeps a single
  // set of handlers.
  StopListening();
  On("Msg_DownloadProgress", [this](const Values& args) {
    if (args.size() > 3) UpdateProgress(args[1].ToText(), args[2].ToText(), args[3].As<int>());
  });
  On("Msg_DownloadFinish", [this](const Values&) { UpdateFinish(); });
}

void UpdateMapManager::DownloadAsset() {
  IsDownloading = true;
  downloaded_map_id_ = map_id_;
  ShowButtons(true);
  UpdateManager::Instance().StartDownload();
}

void UpdateMapManager::CloseAssetUI() {
  if (ui_panel_) ui_panel_->SetActive(false);
  StopListening();
  // Closing does not stop the download; the small window takes over, after this dialog has stopped
  // listening.
  if (IsDownloading) ServiceUpManage::instance->ShowDownloadWindow();
}

void UpdateMapManager::ResumeUI() {
  if (!ui_panel_) return;
  ui_panel_->SetActive(true);
  Listen();
}

void UpdateMapManager::UpdateProgress(const std::string& curSize, const std::string& totalSize, int speed) {
  const DownloadProgress progress(curSize, totalSize, speed);
  ui_panel_->Find("Loading/Text")->Get<Text>()->SetText(progress.Text());
  ui_panel_->Find("Loading/Slider")->Get<engine::Slider>()->SetValue(progress.Part());
}

void UpdateMapManager::UpdateFinish() {
  LogInfo("UpdateFinish updateMap");
  // The flag is cleared before ChangeScene can run again, or that would see a running download and
  // return. With the files of map 2 fetched and map 4 picked meanwhile, map 4 is checked next.
  const bool downloaded = std::exchange(IsDownloading, false);
  StopListening();
  if (downloaded && downloaded_map_id_ != map_id_) {
    ChangeScene(map_id_);  // another map was picked meanwhile: its files are still to be looked at
  } else {
    SendRequest();
  }
}

void UpdateMapManager::SendRequest() {
  GlobalDataManater& player = Player();
  player.PrevMapId = player.m_mapId;
  // Decides both the request and the tracking: an unlocked map is entered, another asks to be
  // unlocked, and only the latter reaches the events at the end.
  const bool unlocked = player.GetMapData(map_id_)->IsUnLock;
  if (ToInt(map_id_) > kLastRegularMap) {
    engine::Settings::SetText(kBeforeActivity, player.m_mapId);
    const std::string activity = std::to_string(ServiceUpManage::instance->curActivity);
    Send({unlocked ? SocketMessage::Net_activityOpenScene : SocketMessage::Net_activityUnlockScene, activity});
  } else {
    Send({unlocked ? SocketMessage::Net_changeMap : SocketMessage::Net_unlockMap, map_id_});
    if (unlocked && map_id_ == "4") TrackEvent("Goto_luxurycruise");
    if (unlocked && map_id_ == "2") TrackEvent("Goto_villa");
  }
  if (unlocked) return;
  const std::string name = Row("Scene", map_id_).Text("name");
  TrackEvent("gameplay_scenario",
             {{"scenarioname", LocalizationManager::Instance().GetExcelValue("Launguage", "name", name)}});
  TrackEvent("mapUnlock");
}
