/*
 * Runs a chain in which one step starts the next, mostly through messages: a connection leads to
 * the login, the login to the asset check, and Msg_DownloadFinish to the preload. The Load methods
 * return how many loads they asked for, LoadAsset adds these up, and LoadCallback counts the
 * arrivals until FinishWhenLoaded opens the level scene. OnFrame runs beside this and moves the
 * bar. Outside the AssetBundler mode the version check and the download are passed over by sending
 * their closing messages at once.
 */
#include "start/test_launcher.h"

#include <algorithm>
#include <optional>

#include "engine/assets/settings.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/copy.h"
#include "frame/first_time.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/log_util_zelb.h"
#include "frame/reports.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/localization_manager.h"
#include "frame/updates/update_manager.h"
#include "frame/updates/update_version_manager.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "player/t_task_manager.h"
#include "ui/main_screen/service_up_manage.h"
#include "world/layout/data_manager.h"

ENGINE_COMPONENT(TestLauncher);

using engine::Settings;
using Pellmora::Asset::AssetManager;

namespace {

// Empty means that the scene's own mode holds.
std::optional<AssetLoadMode> forced_mode;
bool without_lessons = false;

}  // namespace

// OnCreate reads both switches, so they have to be set before the launcher is created.
void TestLauncher::UseLoadMode(AssetLoadMode mode) { forced_mode = mode; }
void TestLauncher::LeaveOutLessons() { without_lessons = true; }
AssetLoadMode TestLauncher::ModeFor(AssetLoadMode of_scene) { return forced_mode.value_or(of_scene); }

void TestLauncher::Fields(engine::Fields& f) {
  f("assetLoadMode", assetLoadMode);
  f("ShowTutorial", ShowTutorial);
  f("BuildScene", BuildScene);
}

void TestLauncher::OnCreate() {
  // The field itself is overwritten, because OnStart and UpdateAssets branch on it later and must
  // see the same mode as the AssetManager.
  assetLoadMode = ModeFor(assetLoadMode);
  GameConfigs::LoadAssetMode = assetLoadMode;
  AssetManager::Instance().InitMode(assetLoadMode, -120, 100);
  if (ShowTutorial && !without_lessons) Lessons::EnableTutorial = true;
  ServiceUpManage::SetAudioValue();
  On("Msg_Connection", [](const Values& args) { ConnectCallback(args.at(0).As<int>()); });
  On("Msg_Login", [this](const Values&) { LoginCallback(); });
  // UpdateAssets sends this message without arguments, so an empty list has to count as "the
  // tables did not change".
  On("Msg_DownloadFinish", [this](const Values& args) { UpdateFinish(!args.empty() && args[0].As<bool>()); });
}

void TestLauncher::OnStart() {
  SocketManager::instance->Init();
  if (assetLoadMode == AssetLoadMode::AssetBundler) {
    Fire("Msg_ShowLoadingContent", {UIText("CheckUpdateTips")});
    CheckVersion();
  } else {
    Fire("msg_UnpackFinish");
  }
}

void TestLauncher::CheckVersion() {
  UpdateVersionManager::Instance().CheckVersion([](bool needUpdate) {
    if (needUpdate)
      Copy("UpdateVersionWindow", Find("Canvas"));
    else
      UpdateManager::Instance().UnpackAssets();
  });
}

void TestLauncher::ConnectCallback(int result) {
  LogInfo("ShowLogin:{}", result);
  // Only 1 counts as connected; with another result the chain stops here after a log line.
  if (result == 1) {
    SocketManager::instance->Login();
  } else {
    LogUtil_zelb::LogSocket("could not connect to server!");
  }
}

void TestLauncher::LoginCallback() {
  UpdateAssets();
  if (FirstTime("FirstGameload")) TrackEvent("ftue_00_gameload");
}

void TestLauncher::UpdateAssets() {
  if (assetLoadMode == AssetLoadMode::AssetBundler) {
    UpdateManager::Instance().CheckAssets();
  } else {
    Fire("Msg_CheckUpdateFinish");
    Fire("Msg_DownloadFinish");
  }
}

void TestLauncher::UpdateFinish(bool isUpdateExcel) {
  if (isUpdateExcel) {
    // The order matters: the tables are reloaded first, then the maps read them again, and the
    // tasks are set up anew from the finished ids they already hold.
    ExcelDataHelper::Instance().ReloadAsset();
    for (const auto& map : Player().m_mapDataDic) map->ReadTables();  // the login came before them
    TTaskManager::Instance().Init(TTaskManager::Instance().m_finishedIdList);
  }
  Init();
}

void TestLauncher::Init() { LoadAsset(); }

// Gives each group of loads its own AssetPreload that reports to LoadCallback. The counting relies
// on one report for each load in the returned number: with fewer the scene would not open, with
// more it would open too soon.
AssetPreload TestLauncher::Preload() {
  return AssetPreload([self = Ref<TestLauncher>(this)] {
    if (self) self->LoadCallback();
  });
}

void TestLauncher::LoadAsset() {
  cur_load_num_ = 0;
  total_load_num_ = 100;  // for the bar, until the true number is known
  issued_ = false;
  int count = LoadEffectAsset() + LoadUIAsset() + LoadModelAsset() + LoadRoleAsset();
  if (BuildScene) {
    LoadSceneAsset(LevelSceneName(), false);
    ++count;
  }
  total_load_num_ = count;
  issued_ = true;
  // Needed here as well as in LoadCallback: if the last load came back before issued_ was set, no
  // later callback would be left to open the scene.
  FinishWhenLoaded();
}

int TestLauncher::LoadEffectAsset() { return Preload().Assets(GameConfigs::GetUIPath, {"eff_shouyi"}); }

int TestLauncher::LoadUIAsset() {
  int count = Preload().Assets(GameConfigs::GetSpriteAtlasPath, {"ui_goods", "ui_goods3"}) +
              Preload().Assets(GameConfigs::GetUIPath, {"tutorialmanager", "uiMainInterface"});
  if (!GameConfigs::ADVersion) count += Preload().Assets(GameConfigs::GetUIPath, {"hiringManagersItem"});
  return count;
}

int TestLauncher::LoadModelAsset() {
  // One prefab is named after the map, "itemperfabs2" for the id 2, so m_mapId has to be set
  // before the preload begins.
  return Preload().Assets(GameConfigs::GetUIPath, {"itemperfabs0", "tips", "tandong"}) + Preload().Layouts() +
         Preload().Assets(GameConfigs::GetMaterialPath, {"ui_jiushui", "ui_peiwang", "ui_pinqing", "ui_shijian",
                                                         "ui_weixian", "ui_youxi", "ui-gray"}) +
         Preload().Asset(GameConfigs::GetLevelPrefabPath("itemperfabs" + Player().m_mapId));
}

int TestLauncher::LoadRoleAsset() {
  return Preload().Characters() + Preload().Assets(GameConfigs::GetAnimPath, {"nan_custom_02", "nv_custom_02"});
}

// With open false the bundle counts as one more preload; with open true it leads to LoadScene and
// leaves the counters alone.
void TestLauncher::LoadSceneAsset(const std::string& sceneName, bool open) {
  AssetManager::Instance().LoadBundleAsync<engine::Bundle>(
      GameConfigs::GetScenePath(sceneName), [self = Ref<TestLauncher>(this), open](Asset<engine::Bundle> bundle) {
        if (!self) return;
        open ? self->LoadScene(bundle) : self->LoadCallback();
      });
}

void TestLauncher::LoadScene(const Asset<engine::Bundle>& bundle) {
  async_operation_ = engine::Scenes::LoadAsync(bundle->ScenePaths().at(0));
  async_operation_->OnDone([] {
    if (FirstTime("FirstMainMenuEnter")) TrackEvent("ftue_05_mainMenuEnter");
  });
}

// 18 preloads give a bar of 20, which leaves the last 2 steps to the scene.
int TestLauncher::ShownTotal() const { return static_cast<int>(static_cast<float>(total_load_num_) / 0.9f); }

void TestLauncher::LoadCallback() {
  ++cur_load_num_;
  // Below 60 % OnFrame moves the bar, so nothing is sent from here. Of 18 loads the first 10
  // return at this line (10.8 > 10) and the 11th is the first to be shown. The last load gets past
  // it, so the finish is not missed.
  if (static_cast<float>(total_load_num_) * 0.6f > static_cast<float>(cur_load_num_)) return;
  Fire("Msg_LoadingProgress", {DataManager::Instance().NowLoadCount + cur_load_num_, ShownTotal()});
  FinishWhenLoaded();
}

void TestLauncher::FinishWhenLoaded() {
  if (!issued_ || DataManager::Instance().NowLoadCount + cur_load_num_ < total_load_num_) return;
  // Lowered so that a later call cannot open the scene a second time.
  issued_ = false;
  FinishPreload();
  if (BuildScene) {
    LoadSceneAsset(LevelSceneName(), true);
  } else {
    async_operation_ = engine::Scenes::LoadAsync(LevelSceneName());
  }
}

// The bar creeps to 60 % while the first 60 % of the preloads arrive, then follows them; the scene fills the rest.
void TestLauncher::OnFrame() {
  if (async_operation_) {
    // With 18 loads done, a bar of 20 and a scene at 0.5, part is 0.65; 0.65 of the 2 open steps
    // is cut to 1, and the bar stands at 19.
    const float part = async_operation_->Progress() + 0.15f;
    const int total = ShownTotal();
    Fire("Msg_LoadingProgress",
         {cur_load_num_ + static_cast<int>(part * static_cast<float>(total - cur_load_num_)), total});
    if (async_operation_->Done()) async_operation_.reset();
  } else if (total_load_num_ >= 1 && static_cast<float>(total_load_num_) * 0.6f > static_cast<float>(cur_load_num_)) {
    // Adds 0.8 a frame on a scale of 100, so the bar reaches its stop at 60 after about 75 frames,
    // however many loads there are.
    virtual_num_ = std::min(std::max(virtual_num_, 0.f) + 0.8f, 60.f);
    Fire("Msg_LoadingProgress", {static_cast<int>(virtual_num_), 100});
  }
}
