/*
 * Sets up what a map scene shares: the language, the interface pictures, the sound settings, the
 * object pools and the main screen. OnCreate() publishes the instance and the pool manager, which
 * OnStart() relies on when it fills the pools. Afterwards the controller looks up localised texts
 * and pictures, passes calls on to the download window, and reacts to messages that change the
 * scene or ask for a progress bar.
 */
#include "scene/service_up_manage.h"

#include "engine/drawing/material.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/object_pool_manager.h"
#include "frame/sound/audio_mannager.h"
#include "frame/start/login_system_interface.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/updates/downloading_window.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "net/socket_manager.h"
#include "scene/event_progress_bar.h"
#include "scene/money_counters.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/ui_data_manager.h"

ENGINE_COMPONENT(ServiceUpManage);

using Pellmora::Asset::AssetManager;

Ref<ServiceUpManage> ServiceUpManage::instance;

namespace {

// An unknown name gives an empty text, not an error.
std::string UITextCell(const std::string& name, const std::string& column) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const RowData* row = tables.GetRow("UILanguage", "name", name);
  return row ? tables.GetValue(row, column) : "";
}

// The main screen's small window; throws when there is none.
DownloadingWindow& Downloading(const ServiceUpManage& controller) {
  return *controller.uiMainInterface->Child("Downloading")->Get<DownloadingWindow>();
}

struct Pool {
  const char* name;
  int count;
  const char* suffix;
};
// One template is entered three times, and the suffixes 0, 1 and 2 tell its pools apart.
constexpr Pool kPools[] = {
    {"effectinit", 1, "0"}, {"effectinit", 1, "1"},       {"effectinit", 1, "2"},
    {"eff_shouyi", 1, ""},  {"eventProgressBar", 10, ""},
};

}  // namespace

void ServiceUpManage::OnCreate() {
  instance = this;
  objectPoolManager = &ObjectPoolManager::Instance();
}

void ServiceUpManage::OnStart() {
  // Must be set before any localised text or picture is looked up, as it names the column to read.
  useLanguage = LocalizationManager::Instance().LanguageName();
  LogInfo("当前的语言为：{}", useLanguage);
  curSpAtlas = AssetManager::Instance().LoadAsset<engine::SpriteAtlas>(GameConfigs::GetSpriteAtlasPath("ui_goods"));
  SetAudioValue();
  InitPools();
  UiMainInterfaceInit();
  On("Msg_changeScene", [this](const Values&) { objectPoolManager->Clear(); });
  // The message must carry a filled pointer, since it is dereferenced here. When the pool yields
  // no bar, the request is dropped.
  On("CreateEventProgressBar", [](const Values& args) {
    if (const auto bar = EventProgressBar::FromPool()) bar->Start(*args.at(0).As<std::shared_ptr<IncomeBar>>());
  });
}

void ServiceUpManage::InitPools() {
  for (const Pool& pool : kPools) {
    const auto original = AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath(pool.name));
    // A template that fails to load is skipped, and the other pools are still filled.
    if (original) objectPoolManager->Init(original->Root(), pool.count, pool.suffix);
  }
}

// Drawn beneath the pages.
void ServiceUpManage::UiMainInterfaceInit() {
  const Ref<Object> screen = AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("uiMainInterface"));
  // Without the screen uiMainInterface stays empty, and the download window calls cannot be used.
  if (!screen) return;
  screen->SetParent(object(), Keep::Local);
  screen->SetName("UiMainInterface");
  // The first sibling is drawn first, so whatever is added later covers it.
  screen->SetSiblingIndex(0);
  uiMainInterface = screen->Get<UiMainInterface>();
}

std::string ServiceUpManage::GetLanguageContent(const std::string& uiName) { return UITextCell(uiName, useLanguage); }

Asset<engine::Sprite> ServiceUpManage::GetLanguageSprite(const std::string& uiName) {
  // Pictures have their own column for each language: for a language named "en" it would be
  // "ico_en".
  const std::string name = UITextCell(uiName, "ico_" + useLanguage);
  // The first atlas that has the picture wins, so the interface's own goes before those of the
  // activity and the cards. Atlases not loaded are passed over.
  for (const auto& atlas : {curSpAtlas, activityAtlas, KapaiSpAtlas})
    if (const auto sprite = atlas ? atlas->Get(name) : nullptr) return sprite;
  LogError("Error! current Sprite Not Exist in Atlas:{},icoName:{}", uiName, name);
  return nullptr;
}

Ref<LoginSystemInterface> ServiceUpManage::LoginSystemInterfaceInit(Ref<Object> parent) {
  Ref<Object> panel = AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("loginSystemInterface"));
  panel->SetParent(parent, Keep::Local);
  return panel->Get<LoginSystemInterface>();
}

// These three reach the window through the main screen, so they may be called only after OnStart()
// has created it.
void ServiceUpManage::ShowDownloadWindow() { Downloading(*this).Show(); }
void ServiceUpManage::HideDownloadWindow() { Downloading(*this).Hide(); }
void ServiceUpManage::SetDownloadWindowOrder(int order) { Downloading(*this).SetOrder(order); }

// This only mutes: a setting that is on leaves the volume as it was.
void ServiceUpManage::SetAudioValue() {
  const PlayerSaveData& saved = UiDataManager::Instance().playerSaveData;
  if (!saved.isMusicOn) AudioMannager::SetMusicVolume(0);
  if (!saved.isSoundOn) AudioMannager::SetSFXVolume(0);
}

void ServiceUpManage::RedDotIco_Get(bool /*isClose*/) {
  if (GameConfigs::ADVersion) return;
}

void ServiceUpManage::RefreshActivityRankData() {}
void ServiceUpManage::RefreshActivityMyRankData() {}

void ServiceUpManage::EffectMoveEndDataRestore(int iType, float /*originalVal*/, float /*targetVal*/) {
  // Only the kind of money is passed on, as the counters hold the gain themselves. Without
  // counters the landing is ignored.
  if (MoneyCounters::instance) MoneyCounters::instance->Land(static_cast<Money>(iType));
}
