#include "start/test_launcher.h"

#include <algorithm>
#include <optional>

#include "engine/assets/settings.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/first_time.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/log_util_zelb.h"
#include "frame/reports.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/localization_manager.h"
#include "frame/updates/update_asset_manager.h"
#include "frame/updates/update_manager.h"
#include "frame/updates/update_version_manager.h"
#include "net/socket_manager.h"
#include "player/global_data_manater.h"
#include "player/t_task_manager.h"
#include "start/hot_manager.h"
#include "ui/main_screen/service_up_manage.h"
#include "world/layout/data_manager.h"

ENGINE_COMPONENT(TestLauncher);

using engine::Settings;
using Pellmora::Asset::AssetManager;

namespace {

std::optional<AssetLoadMode> forced_mode;
bool without_lessons = false;

}  // namespace

void TestLauncher::UseLoadMode(AssetLoadMode mode) { forced_mode = mode; }
void TestLauncher::LeaveOutLessons() { without_lessons = true; }
AssetLoadMode TestLauncher::ModeFor(AssetLoadMode of_scene) { return forced_mode.value_or(of_scene); }

void TestLauncher::Fields(engine::Fields& f) {
  f("assetLoadMode", assetLoadMode);
  f("ShowTutorial", ShowTutorial);
  f("BuildScene", BuildScene);
  f("Hot", Hot);
}

void TestLauncher::OnCreate() {
  assetLoadMode = ModeFor(assetLoadMode);
  GameConfigs::LoadAssetMode = assetLoadMode;
  AssetManager::Instance().InitMode(assetLoadMode, -120, 100);
  if (ShowTutorial && !without_lessons) Lessons::EnableTutorial = true;
  ServiceUpManage::SetAudioValue();
  On("Msg_Connection", [](const Values& args) { ConnectCallback(args.at(0).As<int>()); });
  On("Msg_Login", [this](const Values&) { LoginCallback(); });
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
    if (needUpdate) {
      Ref<Object> window = AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("UpdateVersionWindow"));
      window->SetParent(Find("Canvas"), Keep::Local);
    } else {
      UpdateManager::Instance().UnpackAssets();
    }
  });
}

void TestLauncher::ConnectCallback(int result) {
  LogInfo("ShowLogin:{}", result);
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
    ExcelDataHelper::Instance().ReloadAsset();
    TTaskManager::Instance().Init(TTaskManager::Instance().m_finishedIdList);
  }
  Init();
}

void TestLauncher::Init() {
  if (Hot) HotManager::Instance().Init();
  LoadAsset();
}

AssetPreload TestLauncher::Preload() {
  return AssetPreload([self = Ref<TestLauncher>(this)] {
    if (self) self->LoadCallback();
  });
}

void TestLauncher::LoadAsset() {
  m_curLoadNum = 0;
  m_totalLoadNum = 100;  // for the bar, until the true number is known
  issued_ = false;
  int count = LoadEffectAsset() + LoadUIAsset() + LoadModelAsset() + LoadRoleAsset();
  if (BuildScene) {
    LoadSceneAsset(LevelSceneName(), false);
    ++count;
  }
  m_totalLoadNum = count;
  issued_ = true;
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
  return Preload().Assets(GameConfigs::GetUIPath, {"itemperfabs0", "tips", "tandong"}) +
         Preload().Bundles(GameConfigs::GetJsonPath, {"Map1", "Map2", "Map3", "Map4", "Map5", "Map101"}) +
         Preload().Assets(GameConfigs::GetMaterialPath, {"ui_jiushui", "ui_peiwang", "ui_pinqing", "ui_shijian",
                                                         "ui_weixian", "ui_youxi", "ui-gray"}) +
         Preload().Asset(GameConfigs::GetLevelPrefabPath("itemperfabs" + GlobalDataManater::Instance().m_mapId));
}

int TestLauncher::LoadRoleAsset() {
  return Preload().Characters() + Preload().Assets(GameConfigs::GetAnimPath, {"nan_custom_02", "nv_custom_02"});
}

void TestLauncher::LoadSceneAsset(const std::string& sceneName, bool open) {
  AssetManager::Instance().LoadBundleAsync<engine::Bundle>(
      GameConfigs::GetScenePath(sceneName), [self = Ref<TestLauncher>(this), open](Asset<engine::Bundle> bundle) {
        if (!self) return;
        open ? self->LoadScene(bundle) : self->LoadCallback();
      });
}

void TestLauncher::LoadScene(const Asset<engine::Bundle>& bundle) {
  asyncOperation = engine::Scenes::LoadAsync(bundle->ScenePaths().at(0));
  asyncOperation->OnDone([] {
    if (FirstTime("FirstMainMenuEnter")) TrackEvent("ftue_05_mainMenuEnter");
  });
}

int TestLauncher::ShownTotal() const { return static_cast<int>(static_cast<float>(m_totalLoadNum) / 0.9f); }

void TestLauncher::LoadCallback() {
  ++m_curLoadNum;
  if (static_cast<float>(m_totalLoadNum) * 0.6f > static_cast<float>(m_curLoadNum)) return;
  Fire("Msg_LoadingProgress", {DataManager::Instance().NowLoadCount + m_curLoadNum, ShownTotal()});
  FinishWhenLoaded();
}

void TestLauncher::FinishWhenLoaded() {
  if (!issued_ || DataManager::Instance().NowLoadCount + m_curLoadNum < m_totalLoadNum) return;
  issued_ = false;
  FinishPreload();
  if (BuildScene) {
    LoadSceneAsset(LevelSceneName(), true);
  } else {
    asyncOperation = engine::Scenes::LoadAsync(LevelSceneName());
  }
}

// The bar creeps to 60 % while the first 60 % of the preloads arrive, then follows them; the scene fills the rest.
void TestLauncher::OnFrame() {
  if (asyncOperation) {
    const float part = asyncOperation->Progress() + 0.15f;
    const int total = ShownTotal();
    Fire("Msg_LoadingProgress",
         {m_curLoadNum + static_cast<int>(part * static_cast<float>(total - m_curLoadNum)), total});
    if (asyncOperation->Done()) asyncOperation.reset();
  } else if (m_totalLoadNum >= 1 && static_cast<float>(m_totalLoadNum) * 0.6f > static_cast<float>(m_curLoadNum)) {
    virtualNum = std::min(std::max(virtualNum, 0.f) + 0.8f, 60.f);
    Fire("Msg_LoadingProgress", {static_cast<int>(virtualNum), 100});
  }
}

void TestLauncher::LoadAssets() {
  paths = {GameConfigs::GetUIPath("eff_shouyi"),
           GameConfigs::GetSpriteAtlasPath("ui_goods"),
           GameConfigs::GetUIPath("tutorialmanager"),
           GameConfigs::GetUIPath("uiMainInterface"),
           GameConfigs::GetUIPath("itemperfabs0"),
           GameConfigs::GetLevelPrefabPath("itemperfabs" + GlobalDataManater::Instance().m_mapId)};
  for (const std::string& character : CharacterPaths()) paths.push_back(character);
  m_curLoadNum = 0;
  m_totalLoadNum = 54;
  Preload().Asset(paths.front());
}

int TestLauncher::LoadAudioAsset() { return Preload().InterfaceSounds(); }

void TestLauncher::UpdateAssets2() {
  if (assetLoadMode != AssetLoadMode::AssetBundler) {
    UpdateFinish(false);
    return;
  }
  UpdateVersionManager::Instance().CheckVersion([self = Ref<TestLauncher>(this)](bool) {
    UpdateAssetManager::Instance().CheckAsset([self] {
      if (self) self->UpdateFinish(false);
    });
  });
}
