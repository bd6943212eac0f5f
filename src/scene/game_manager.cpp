/*
 * Runs the scene of a map from its start to the change to the next. Once the map is loaded, and on
 * a return to it, ReportMap tells the listeners about staff and guest places; OnFrame looks for a
 * reminder or a lesson that is due. Msg_changeScene makes Leave prepare the next map's data and
 * load the scene "ChangeScene".
 */
#include "engine/assets/settings.h"
#include "engine/scenes.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "frame/object_pool_manager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/socket_manager.h"
#include "player/t_task_manager.h"
#include "ui/main_screen/service_up_manage.h"

namespace {

constexpr float kBetweenReminders = 60;  // seconds

}  // namespace

// Opens a map scene and leaves it for another one; in between it reminds of tasks and of lessons that are due.
class GameManager final : public Component, public MsgListener {
 public:
  void OnStart() override {
    LogInfo("PreMapid:{}", Player().PrevMapId);
    LogInfo("CurMapid:{}", Player().m_mapId);
    if (const Ref<Object> name = Find("Text_roleName")) {
      name->Get<engine::Text>()->SetText(Player().m_userName);
      name->SetActive(false);
    }
    On("Msg_LoadingMapFinish", [this](const Values&) {
      in_map_ = true;
      StartTask(ReportMap());
    });
    On("Msg_BackFromAway", [this](const Values&) {
      if (in_map_) StartTask(ReportMap());
    });
    On("Msg_changeScene", [this](const Values& args) { Leave(args.at(0).ToText()); });
    StartTask(ConnectLater());
  }

  void OnFrame() override {
    RemindOfTasks();
    CheckDelayedLessons();
  }

  void OnDisable() override {
    StopListening();
    ObjectPoolManager::Instance().Clear();
  }

 private:
  static Task ConnectLater() {
    co_await NextFrame();
    if (SocketManager::instance && !SocketManager::instance->Connected()) SocketManager::instance->Disconnect();
  }

  static Task ReportMap() {
    const std::shared_ptr<MapData> map = Player().GetCurMapData();
    for (size_t i = 0; i < map->RegionDatas.size(); ++i) {
      // Spreads the regions over time, a tenth of a second each. The list can shrink during the
      // wait, so the index is tested again after it, and the region is fetched only then.
      co_await Seconds(0.1f);
      if (i >= map->RegionDatas.size()) break;  // the server has told the map anew
      const RegionData& region = *map->RegionDatas[i];
      Fire("Msg_updateEmployNum", {region.RegionName, region.CurEmployNum(WorkType::daytime),
                                   region.CurEmployNum(WorkType::night), region.m_curWorkType});
      if (region.Built()) Player().CheckServerTutorial(region.RegionName);  // while he was away, too
    }
    LogInfo("isNewMap；{}", map->IsNewUnlock);
    Fire("Msg_UpdateCurrentCapacity", {map->GuestPlaces(), map->IsNewUnlock});
    // Cleared after the report, so that the next one doesn't call the map new again.
    map->IsNewUnlock = false;
  }

  // On the first map, when the player has built and raised nothing for a while.
  static void RemindOfTasks() {
    GlobalDataManater& player = Player();
    if (Lessons::IsTutorial || !player.IsFirstMap()) return;
    // Time spent in lessons or on other maps isn't added here.
    player.LastUpgradeTime += Time::Delta();
    if (player.LastUpgradeTime < kBetweenReminders) return;
    // Reset before the search, so that the table is gone through once a minute even when no task
    // is open.
    player.LastUpgradeTime = 0;
    for (const Row& task : Rows("TaskData", "map_id", player.m_mapId))
      if (TTaskManager::Instance().Open(task.Id())) return Fire("Msg_TutorialTaskTips", {task.Id()});
  }

  static void CheckDelayedLessons() {
    // Returning before the flags are read keeps them set, so a lesson waits until the page is
    // closed.
    if (ServiceUpManage::IsOpenShopOrCardPage()) return;
    // The exchange comes first in the condition and clears the flag even when a setting then rules
    // the lesson out, so the settings aren't asked again in each frame.
    if (std::exchange(Player().SetCardTutorialDelay, false) && !engine::Settings::Has("CardTutorial") &&
        !engine::Settings::Has("FreeCardBox")) {
      Fire("Msg_TutorialStartCard");
    }
    if (std::exchange(Player().SetServiceTutorialDelay, false)) Fire("Msg_TutorialStartServer");
  }

  void Leave(const std::string& next) {
    LogInfo("Msg_changeScene");
    in_map_ = false;
    const std::shared_ptr<MapData> map = Player().GetMapData(next);
    map->UpdateIncomeAndPay();
    TTaskManager::Instance().Init(map->FinishTasks);
    engine::Scenes::LoadAsync("ChangeScene");
  }

  bool in_map_ = false;
};
ENGINE_COMPONENT(GameManager);
