#include "scene/game_manager.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/drawing/rendering.h"
#include "engine/motion/tween.h"
#include "engine/scenes.h"
#include "engine/sound/audio_clip.h"
#include "engine/ui.h"
#include "facilities/area.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/object_pool_manager.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "net/socket_message.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/socket_manager.h"
#include "player/t_task_manager.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "world/models/model_manager.h"

ENGINE_COMPONENT(GameManager);

using engine::Light;
using engine::TextMesh;
using engine::Tween;

namespace {

constexpr const char* kActivityMap = "101";  // always night there
constexpr size_t kShownSites = 2;
constexpr float kBetweenReminders = 60;  // seconds
constexpr int kMostToCatchUp = 180;      // game minutes, one a frame
constexpr int kSunMayLag = 15;           // game minutes

void PlayOnce(const std::string& sound) {
  using Pellmora::Asset::AssetManager;
  AudioMannager::Instance()._PlaySound(
      AssetManager::Instance().LoadAsset<engine::AudioClip>(GameConfigs::GetAudioPath(sound)));
}

}  // namespace

// What happens on the hour.
struct GameManager::Fade {
  int hour;
  int sun;        // colour
  float seconds;  // scaled
  int inside;     // colour; -1 stays
  const char* sound;
  WorkType shift;  // announced together with the sound
};

void GameManager::Fields(engine::Fields& f) {
  f("m_sunColorArr", sun_colors_);
  f("m_insideLightColorArr", inside_colors_);
}

void GameManager::OnStart() {
  LogInfo("PreMapid:{}", Player().PrevMapId);
  LogInfo("CurMapid:{}", Player().m_mapId);
  if (Ref<Object> name = Find("Text_roleName")) {
    name->Get<engine::Text>()->SetText(Player().m_userName);
    name->SetActive(false);
  }
  On("Msg_LoadingMapFinish", [this](const Values&) { OnMapReady(); });
  On("Msg_UpdateCurrentCapacity", [this](const Values&) { ShowCapacity(); });
  On("Msg_UpdateInsideCustomNum", [this](const Values& args) {
    cur_inside_custom_num_ = ToInt(args.at(0).ToText());
    ShowCapacity();
  });
  On("Msg_UpdateTotalRoomNum", [this](const Values&) { ShowRooms(); });
  On("Msg_UpdateUsedRoomNum", [this](const Values& args) {
    cur_used_room_num_ = args.at(0).As<int>();
    ShowRooms();
  });
  On("Msg_UpdateParkNum", [this](const Values& args) {
    Player().ParkNum = args.at(0).As<int>();
    Player().CurCarNum = args.at(1).As<int>();
    ShowPlaces(cur_park_text_, Player().ParkNum - Player().CurCarNum);
  });
  On("Msg_updateMapValue", [this](const Values& args) {
    if (!is_init_) return;
    CheckBuildTips();
    if (args.at(0).ToText() != SocketMessage::Net_RepairPipesFinish) return;
    Player().IsOpenSmallGame = false;
    ModelManager::Instance->SmallGameFinish();
  });
  On("Msg_BackFromAway", [this](const Values&) {
    if (!is_init_) return;
    ShowTimeOfDay();
    StartTask(ReportMap());
  });
  On("Msg_changeScene", [this](const Values& args) { OnChangeScene(args.at(0).ToText()); });
  LogInfo("init GameManager!!!");
  engine::Guard([] { return std::string("init gameManager error:"); }, [this] { FindSceneObjects(); });
}

void GameManager::FindSceneObjects() {
  capacity_text_ = Find("CapacityText")->Get<TextMesh>();
  capacity_text_->SetText(std::to_string(Player().GetCurMapData()->CurrentCapacity));
  room_text_ = Find("RoomText")->Get<TextMesh>();
  ShowRooms();
  if (Ref<Object> park = Find("CarNumText")) cur_park_text_ = park->Get<TextMesh>();
  sun_light_ = Find("Sun")->Get<Light>();
  if (Ref<Object> inside = Find("InSideLight")) {
    inside_light_ = inside->Get<Light>();
    if (Player().IsFirstMap()) inside_light_->SetLayers(inside_light_->Layers() | engine::Layers({"Model"}));
  }
  InitSun(Player().CurHour());
  StartTask(ShowSites());
  StartTask(ConnectLater());
}

// The map's first picture shows them already, a frame before everybody hears that it is ready.
Task GameManager::ShowSites() {
  co_await engine::EndOfFrame();
  CheckBuildTips();
}

Task GameManager::ConnectLater() {
  co_await NextFrame();
  if (SocketManager::instance && !SocketManager::instance->Connected()) SocketManager::instance->Disconnect();
}

void GameManager::OnFrame() {
  CalGameTime();
  RemindOfTasks();
  CheckDelayedLessons();
}

void GameManager::CalGameTime() {
  if (Time::Scale() == 0) return;
  time_cnt_ += Time::Delta();
  const int behind = Player().MinutesBehind();
  if (time_cnt_ < GlobalDataManater::MinuteInterval && behind < 2) return;
  time_cnt_ = std::max(0.f, time_cnt_ - GlobalDataManater::MinuteInterval);
  if (behind > kMostToCatchUp) {
    Player().InitTime();
    ShowTimeOfDay();
  }
  Player().UpdateTime();
  ChangeSun(Player().CurHour(), Player().CurMinute());
  sun_lags_ = sun_lags_ || behind > kSunMayLag;
  if (behind < 2 && std::exchange(sun_lags_, false)) InitSun(Player().CurHour());
}

void GameManager::ShowTimeOfDay() {
  const int hour = Player().CurHour();
  InitSun(hour);
  if (Player().m_mapId != kActivityMap)
    Fire("Msg_DayNightChange", {hour >= 6 && hour <= 17 ? WorkType::daytime : WorkType::night});
}

void GameManager::ChangeSun(int hour, int minute) {
  static constexpr Fade kFades[] = {
      {5, 0, 30, -1, nullptr, WorkType::daytime},
      {6, 1, 180, 0, "morning_sound", WorkType::daytime},
      {16, 2, 60, -1, nullptr, WorkType::daytime},
      {18, 3, 60, 1, "night_sound", WorkType::night},
  };
  if (minute != 0 || Player().m_mapId == kActivityMap) return;
  for (const Fade& fade : kFades) {
    if (fade.hour != hour) continue;
    if (sun_light_) Tween::Color(sun_light_, sun_colors_.at(fade.sun), fade.seconds);
    if (inside_light_ && fade.inside >= 0) Tween::Color(inside_light_, inside_colors_.at(fade.inside), 5);
    if (!fade.sound) continue;
    Fire("Msg_DayNightChange", {fade.shift});
    PlayOnce(fade.sound);
  }
}

void GameManager::InitSun(int hour) {
  if (Player().m_mapId == kActivityMap) return;
  engine::KillTweens(sun_light_);
  int sun = 3;
  if (hour >= 6 && hour <= 8) sun = 0;
  if (hour >= 9 && hour <= 16) sun = 1;
  if (hour == 17) sun = 2;
  if (hour == 5) sun = 0;
  sun_light_->SetColor(sun_colors_.at(sun));
  if (!inside_light_) return;
  engine::KillTweens(inside_light_);
  inside_light_->SetColor(inside_colors_.at(hour >= 6 && hour <= 17 ? 0 : 1));
}

// On the first map, when the player has built and raised nothing for a while.
void GameManager::RemindOfTasks() {
  if (Lessons::IsTutorial || !Player().IsFirstMap()) return;
  Player().LastUpgradeTime += Time::Delta();
  if (Player().LastUpgradeTime < kBetweenReminders) return;
  Player().LastUpgradeTime = 0;
  for (const Row& task : Rows("TaskData", "map_id", Player().m_mapId))
    if (TTaskManager::Instance().Open(task.Id())) return Fire("Msg_TutorialTaskTips", {task.Id()});
}

void GameManager::CheckDelayedLessons() {
  if (ServiceUpManage::IsOpenShopOrCardPage()) return;
  if (std::exchange(Player().SetCardTutorialDelay, false) && !engine::Settings::Has("CardTutorial") &&
      !engine::Settings::Has("FreeCardBox")) {
    Fire("Msg_TutorialStartCard");
  }
  if (std::exchange(Player().SetServiceTutorialDelay, false)) Fire("Msg_TutorialStartServer");
}

void GameManager::OnMapReady() {
  is_init_ = true;
  CheckBuildTips();
  StartTask(ReportMap());
  const int hour = Player().CurHour();
  LogInfo("day time:{}", hour);
  if (Player().m_mapId == kActivityMap) {
    Fire("Msg_DayNightChange", {WorkType::night});
  } else if (hour >= 6 && hour <= 17) {
    Fire("Msg_DayNightChange", {WorkType::daytime});
  }
}

Task GameManager::ReportMap() {
  const std::shared_ptr<MapData> map = Player().GetCurMapData();
  for (size_t i = 0; i < map->RegionDatas.size(); ++i) {
    co_await Seconds(0.1f);
    if (i >= map->RegionDatas.size()) break;  // the server has told the map anew
    const RegionData& region = *map->RegionDatas[i];
    Fire("Msg_updateEmployNum", {region.RegionName, region.CurEmployNum(WorkType::daytime),
                                 region.CurEmployNum(WorkType::night), region.m_curWorkType});
  }
  LogInfo("isNewMap；{}", map->IsNewUnlock);
  Fire("Msg_UpdateCurrentCapacity", {map->GuestPlaces(), map->IsNewUnlock});
  map->IsNewUnlock = false;
  co_await NextFrame();
  CheckBuildTips();
}

// Shows what can be built next: a marker over the manager, and the two cheapest sites.
void GameManager::CheckBuildTips() {
  struct Site {
    Row area;
    float price = 0;
    int oxygen = 0;
  };
  const std::shared_ptr<MapData> map = Player().GetCurMapData();
  const auto affordable = [&](float price, int oxygen) { return map->CashNum >= price && map->FreeOxygen() >= oxygen; };
  std::vector<Site> sites;
  bool any = false;
  for (const Row& area : Rows("SceneArea", "scene_id", Player().m_mapId)) {
    if (area.Int("area_type") == 0 || map->ContrainRegion(area.Id())) continue;
    const Site site{area, area.Float("price"), AreaOf(area.Text("area_id")).oxygen};
    any = any || affordable(site.price, site.oxygen);
    sites.push_back(site);
  }
  std::ranges::stable_sort(sites, {}, &Site::price);
  if (sites.size() > kShownSites) sites.resize(kShownSites);

  ModelManager& scene = *ModelManager::Instance;
  scene.CreatTips("manager_area", TipsType::Danger, any);
  if (const Ref<UiMainInterface> main = ServiceUpManage::instance->uiMainInterface) main->SetRedDotActive(any, 1);
  for (const Site& site : sites) {
    const float price = Player().GetCardValue(site.area.Id(), site.price, Player().m_mapId, {CardEffect::BuildPrice});
    scene.ChangeRegionBuildType(site.area.Text("area_id"), affordable(price, site.oxygen)
                                                               ? RegionBuildType::CanBuild
                                                               : RegionBuildType::CanNotBuild);
  }
}

void GameManager::OnChangeScene(const std::string& mapId) {
  LogInfo("Msg_changeScene");
  is_init_ = false;
  const std::shared_ptr<MapData> map = Player().GetMapData(mapId);
  map->UpdateIncomeAndPay();
  TTaskManager::Instance().Init(map->FinishTasks);
  engine::Scenes::LoadAsync("ChangeScene");
}

void GameManager::OnPause(bool paused) {
  LogInfo("focus:{}", !paused);
  if (paused) {
    pause_time_ = Time::Real();
    LogInfo("focus1:{}", pause_time_);
  } else {
    const auto length = static_cast<float>(pause_time_ < 0 ? 0 : Time::Real() - pause_time_);
    LogInfo("focus2:{}", length);
    Player().ResetTime();
    Fire("Msg_AppPauseTime", {length});
    pause_time_ = -1;
    LogInfo("focus3:{}", Time::Real());
  }
  Player().UpdateOnlineTime(paused);
}

void GameManager::OnDisable() {
  StopListening();
  ObjectPoolManager::Instance().Clear();
}

void GameManager::ShowCapacity() {
  ShowPlaces(capacity_text_, Minus(Player().GetCurMapData()->GuestPlaces(), cur_inside_custom_num_));
}

void GameManager::ShowRooms() {
  ShowPlaces(room_text_,
             Times(Minus(Player().GetCurMapData()->CurrentRoomNum, cur_used_room_num_), MapData::SeatsOfARoom));
}

void GameManager::ShowPlaces(Ref<TextMesh> text, int places) {
  if (!text) return;
  text->SetText(std::to_string(std::max(0, places)));
  text->SetColor(places > 0 ? engine::Color{0, 1, 0, 1} : engine::Color{1, 0, 0, 1});
}
