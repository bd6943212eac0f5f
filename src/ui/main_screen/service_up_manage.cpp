/*
 * Sets up the front of a map scene and links messages to it. OnStart applies the sound settings,
 * fills the pools and then copies the main screen in. From then on it hands ring orders to pooled
 * bars, landed flights to the money counters, and calls about a download to the small window on
 * the main screen.
 */
#include "ui/main_screen/service_up_manage.h"

#include "frame/copy.h"
#include "frame/object_pool_manager.h"
#include "frame/sound/audio_mannager.h"
#include "ui/event_progress_bar.h"
#include "ui/main_screen/money_counters.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/maps/downloading_window.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"

ENGINE_COMPONENT(ServiceUpManage);

Ref<ServiceUpManage> ServiceUpManage::instance;

namespace {

// The main screen's small window; throws when there is none.
DownloadingWindow& Downloading(const ServiceUpManage& controller) {
  return *controller.uiMainInterface->Child("Downloading")->Get<DownloadingWindow>();
}

struct Pool {
  const char* name;
  int count;
  const char* suffix;
};
// The suffix of the first three is the number of the money, which FlyReward adds to the name when
// it asks for a flight.
constexpr Pool kPools[] = {
    {"effectinit", 1, "0"}, {"effectinit", 1, "1"},       {"effectinit", 1, "2"},
    {"eff_shouyi", 1, ""},  {"eventProgressBar", 10, ""},
};

}  // namespace

void ServiceUpManage::OnCreate() { instance = this; }

void ServiceUpManage::OnStart() {
  SetAudioValue();
  InitPools();
  UiMainInterfaceInit();
  On("Msg_changeScene", [](const Values&) { ObjectPoolManager::Instance().Clear(); });
  On("CreateEventProgressBar", [](const Values& args) {
    // With no bar to be had the order is dropped, and as the bar is what asks the server, that
    // income is not requested.
    if (const auto bar = EventProgressBar::FromPool()) bar->Start(*args.at(0).As<std::shared_ptr<IncomeBar>>());
  });
}

void ServiceUpManage::InitPools() {
  for (const Pool& pool : kPools) {
    // A missing original costs its own pool only.
    if (const Ref<Object> original = Original(pool.name))
      ObjectPoolManager::Instance().Init(original, pool.count, pool.suffix);
  }
}

// Drawn beneath the pages.
void ServiceUpManage::UiMainInterfaceInit() {
  const Ref<Object> screen = Copy("uiMainInterface", object());
  if (!screen) return;
  screen->SetName("UiMainInterface");
  screen->SetSiblingIndex(0);
  uiMainInterface = screen->Get<UiMainInterface>();
}

bool ServiceUpManage::IsOpenShopOrCardPage() { return Page::IsOpen("Shop") || Page::IsOpen("CardView"); }
bool ServiceUpManage::IsOpenMapPage() { return Page::IsOpen("selectmapproperty"); }

void ServiceUpManage::ShowDownloadWindow() { Downloading(*this).Show(); }
void ServiceUpManage::HideDownloadWindow() { Downloading(*this).Hide(); }
void ServiceUpManage::SetDownloadWindowOrder(int order) { Downloading(*this).SetOrder(order); }

void ServiceUpManage::SetAudioValue() {
  const PlayerSaveData& saved = UiDataManager::Instance().playerSaveData;
  // Only silences: this call never turns a volume up again.
  if (!saved.isMusicOn) AudioMannager::SetMusicVolume(0);
  if (!saved.isSoundOn) AudioMannager::SetSFXVolume(0);
}

void ServiceUpManage::EffectMoveEndDataRestore(int iType, float /*originalVal*/, float /*targetVal*/) {
  // `iType` must be 0 to 2, as it becomes an index into the counters. The amounts are unused,
  // because the counters read what the player owns.
  if (MoneyCounters::instance) MoneyCounters::instance->Land(static_cast<Money>(iType));
}
