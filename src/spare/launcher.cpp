/*
 * Leads from program start to the first map. OnCreate settles the asset mode and shows the login
 * panel, at once for local bundles or after the download for remote ones. The login button
 * connects, and a successful "Msg_Login" starts LoadAssets, which requests everything the map
 * needs. Each finished load comes back through LoadCallback, and FinishWhenLoaded opens the scene
 * when the count is complete. The counters and issued_ are shared by these three methods.
 */
#include "spare/launcher.h"

#include "engine/assets/settings.h"
#include "engine/scenes.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/tables/extension_string.h"
#include "frame/updates/download_progress.h"
#include "frame/updates/update_version_manager.h"
#include "player/socket_manager.h"
#include "spare/update_asset_manager.h"
#include "start/test_launcher.h"
#include "world/layout/data_manager.h"

ENGINE_COMPONENT(Launcher);

using Pellmora::Asset::AssetManager;

namespace {

// LoadAssets requests each of these before the map opens, so a new entry also lengthens the
// loading screen.
constexpr std::initializer_list<const char*> kTemplates = {
    "tutorialmanager", "goodsproperty", "goodsattribute", "selectmapproperty", "SelectMapItem", "facilitiesManagement",
    "singleFacilityItem", "employeeinformationitem", "employeePageManagement", "taskmanagement", "taskMessageItem",
    "taskFinishHint", "diamondBuyingItem", "recommendPlate", "triggerEvent", "promptDialogBox", "roulette",
    "goldReservesPage", "everydayFinancialBalance", "eventProgressBar", "superpositionEarnings", "currentDesiredState",
    "acquireReserveGold", "recruitingManagerPage", "offlineearnings", "uiMainInterface", "uiflourishanim", "effectinit",
    "tips", "jingpai", "tandong",
    // what earnings look like on their way
    "eff_shouyi", "eff_shouyi_jintiao_baodian", "eff_shouyi_jintiao_baokai", "eff_shouyi_jintiao_lujing",
    "eff_shouyi_qian_baodian", "eff_shouyi_qian_baokai", "eff_shouyi_qian_lujing", "eff_shouyi_zuanshi_baodian",
    "eff_shouyi_zuanshi_baokai", "eff_shouyi_zuanshi_lujing"};
constexpr std::initializer_list<const char*> kSounds = {"night_sound",
                                                        "morning_sound",
                                                        "ArrowShot",
                                                        "menu_close",
                                                        "menu_open",
                                                        "pay_salary_sound",
                                                        "room_washbasin_sound_loop",
                                                        "ui_button_click",
                                                        "ui_count_resource",
                                                        "ui_get_star",
                                                        "ui_win_resource",
                                                        "cash_register_1",
                                                        "cash_register_2"};

}  // namespace

// The quoted names are independent of the members, so renaming a member does not change them.
void Launcher::Fields(engine::Fields& f) {
  f("assetLoadMode", assetLoadMode);
  f("m_downloadPanel", download_panel_);
  f("m_downloadSlider", download_slider_);
  f("m_downloadProgress", download_progress_);
  f("m_downloadText", download_text_);
  f("m_loginBtn", login_button_);
  f("m_loadingSlider", loading_slider_);
  f("m_progressText", progress_text_);
  f("NeedLoading", NeedLoading);
  f("LogEnable", LogEnable);
  f("ShowTutorial", ShowTutorial);
  f("BuildScene", BuildScene);
  f("m_loadSceneDelay", m_loadSceneDelay);
}

void Launcher::OnCreate() {
  if (!LogEnable) engine::SetLogLevel(engine::LogLevel::None);
  // The tutorial starts only while no "Tutorial" setting is stored.
  if (ShowTutorial && !engine::Settings::Has("Tutorial")) {
    LogInfo("is Tutorial");
    Lessons::IsTutorial = true;
  }
  // TestLauncher may replace the mode, so this comes before the mode is published and used below.
  assetLoadMode = TestLauncher::ModeFor(assetLoadMode);
  GameConfigs::LoadAssetMode = assetLoadMode;
  AssetManager::Instance().InitMode(assetLoadMode, -120, 100);
  if (assetLoadMode == AssetLoadMode::LocalAssetBundler) {
    download_panel_->SetActive(false);
    Child("Panel_login")->SetActive(true);
  } else if (assetLoadMode == AssetLoadMode::AssetBundler) {
    download_panel_->SetActive(true);
    // The asset check begins when the version check reports back, and its end fires the message
    // that OnDownloadFinish waits for.
    UpdateVersionManager::Instance().CheckVersion(
        [](bool) { UpdateAssetManager::Instance().CheckAsset([] { Fire("Msg_DownloadFinish"); }); });
  }
}

void Launcher::OnEnable() {
  On("Msg_ShowLoadingContent", [this](const Values& args) { download_text_->SetText(args.at(0).As<std::string>()); });
  On("Msg_DownloadProgress", [this](const Values& args) { OnDownloadProgress(args); });
  On("Msg_DownloadFinish", [this](const Values&) { OnDownloadFinish(); });
}

// Undoes exactly what OnEnable registered, so that switching the object off and on does not double
// the listeners. Those from OnStart stay.
void Launcher::OnDisable() {
  for (const char* message : {"Msg_ShowLoadingContent", "Msg_DownloadProgress", "Msg_DownloadFinish"})
    StopListening(message);
}

void Launcher::OnStart() {
  if (NeedLoading) {
    On("Msg_Connection", [](const Values& args) { TestLauncher::ConnectCallback(args.at(0).As<int>()); });
    On("Msg_Login", [this](const Values& args) { OnLogin(args.at(0).As<bool>()); });
    // Comes after the listeners, so that no message from the socket is missed.
    SocketManager::instance->Init();
  }
  if (login_button_) login_button_->OnClick([] { SocketManager::instance->Connect(); }, this);
}

void Launcher::OnDownloadProgress(const Values& args) {
  download_text_->SetText(args.at(0).As<std::string>());
  // A message with one value is just a line of text. The full form has four: text, megabytes so
  // far, megabytes in total, and speed.
  if (args.size() != 4) return;
  download_slider_->object()->SetActive(true);
  download_progress_->object()->SetActive(true);
  const std::string current = args[1].ToText();
  const float total = ToFloat(args[2].ToText());
  // With "5" of "20" this is 0.25: the slider stands at a quarter and the label reads "25.0%".
  const float part = ToFloat(current) / total;
  download_progress_->SetText(
      fmt::format("{}({}M / {:.2f}M)", DownloadProgress::SpeedText(ToInt(args[3].ToText())), current, total));
  download_slider_->SetValue(part);
  download_slider_->Child("Text_progress")->Get<engine::Text>()->SetText(fmt::format("{:.1f}%", part * 100));
}

void Launcher::OnDownloadFinish() {
  // Sets up the asset manager again with the same values as in OnCreate, now that the download is
  // over.
  AssetManager::Instance().InitMode(assetLoadMode, -120, 100);
  download_text_->SetText("Download Finish");
  download_panel_->SetActive(false);
  Child("Panel_login")->SetActive(true);
}

void Launcher::OnLogin(bool done) {
  LogInfo("ShowLoading:{}", done ? "True" : "False");
  // A failed login leaves the login panel open for another try.
  if (!done) return;
  Child("Panel_login")->SetActive(false);
  Child("Panel_loading")->SetActive(true);
  StartTask(LoadAssets());
}

Task Launcher::LoadAssets() {
  co_await NextFrame();
  cur_load_num_ = total_load_num_ = 0;
  // Loads may come back while others are still being requested. Until this is true again, the
  // unfinished total cannot pass for a complete one.
  issued_ = false;
  // The callback may outlive this component; the reference then tests false and nothing happens.
  AssetPreload preload([self = Ref<Launcher>(this)] {
    if (self) self->LoadCallback();
  });
  Add(preload.Assets(GameConfigs::GetSpriteAtlasPath, {"ui_goods"}));
  Add(preload.Assets(GameConfigs::GetUIPath, kTemplates));
  Add(preload.Assets(GameConfigs::GetMaterialPath,
                     {"ui_jiushui", "ui_peiwang", "ui_pinqing", "ui_shijian", "ui_weixian", "ui-gray"}));
  Add(preload.Assets(GameConfigs::GetAudioPath, kSounds));
  Add(preload.Characters());
  if (BuildScene) {
    // The scene bundle counts as one more load. It is counted before the request, since its answer
    // ends in LoadCallback too.
    Add(1);
    LoadSceneAsset(false);
  }
  issued_ = true;
  // If everything had already come back, no further callback would follow, so the check has to be
  // made once here.
  FinishWhenLoaded();
}

void Launcher::LoadCallback() {
  ++cur_load_num_;
  if (loading_slider_ && progress_text_) {
    // Loads counted by DataManager go into the sum. With 5 there, 20 here and a total of 50, the
    // part is 25 / 50 = 0.5, shown as "50%". The lower bound of 1 avoids a division by zero.
    const float part = static_cast<float>(DataManager::Instance().NowLoadCount + cur_load_num_) /
                       static_cast<float>(std::max(total_load_num_, 1));
    loading_slider_->SetValue(part);
    progress_text_->SetText(fmt::format("{}%", static_cast<int>(part * 100)));
  }
  FinishWhenLoaded();
}

void Launcher::FinishWhenLoaded() {
  // Uses the same sum as the loading bar. Anything short of the total, or a call before all
  // requests are out, returns without effect.
  if (!issued_ || DataManager::Instance().NowLoadCount + cur_load_num_ < total_load_num_) return;
  // Makes the finish happen once, even if another callback arrives later.
  issued_ = false;
  FinishPreload();
  if (BuildScene) {
    // Asks for the same bundle as the preload did, this time to enter the scene.
    LoadSceneAsset(true);
  } else {
    engine::Scenes::LoadAsync(LevelSceneName());
  }
}

// With `open` false the finished bundle just counts as a load; with true it goes on to LoadScene
// and leaves the counters alone.
void Launcher::LoadSceneAsset(bool open) {
  AssetManager::Instance().LoadBundleAsync<engine::Bundle>(
      GameConfigs::GetScenePath(LevelSceneName()), [self = Ref<Launcher>(this), open](Asset<engine::Bundle> bundle) {
        if (!self) return;
        if (open) {
          self->StartTask(self->LoadScene(bundle));
        } else {
          self->LoadCallback();
        }
      });
}

// Takes the bundle by value, so that the task holds its own reference across the frame it waits.
Task Launcher::LoadScene(Asset<engine::Bundle> bundle) {
  co_await NextFrame();
  // Enters the first scene of the bundle; at() throws if the list is empty.
  engine::Scenes::Load(bundle->ScenePaths().at(0));
}
