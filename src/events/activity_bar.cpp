#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/settings.h"
#include "events/activity.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/tables/localization_manager.h"
#include "player/activity_map.h"
#include "player/global_data_manater.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/maps/update_map_manager.h"
#include "ui/page.h"
#include "ui/page_frame.h"

using engine::Settings;

namespace {

constexpr float kAgainSeconds = 10;
constexpr const char* kLookedAt = "ActivityLookedAt";  // setting: the number of the last one that the player did

// The activity was open when the player came to its map, and is over.
bool Stranded() {
  const auto map = Player().GetCurMapData();
  const int64_t closes = map->IsActivityScene ? ActivityCloses(*map) : 0;
  return closes > 0 && Player().GetCurServerTimeStamp() >= closes;
}

std::string TimeLeft(int seconds) {
  const int days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  return days < 1 && hours < 1 ? fmt::format("{}h {}m", hours, minutes) : fmt::format("{}d {}h", days, hours);
}

}  // namespace

// The way into the limited-time activity, on the main screen from its announcement to the end of its ranking. When it
// closes, who is on its map goes back to where he came from.
class ActivityBar final : public Component, private Widgets {
 public:
  void OnStart() override {
    SetRoot(object());
    Click("limitGamble", [this] { Enter(); });
    LiveText("activityEndTime", [this] { return TimeLeft(now_.seconds); });
    LiveText("nextProcessTxt", Activity::Income);
    ShowWhile("nextProcessTxt", [this] { return now_.Here(); });
    ShowWhile("RedDot", [this] {
      return now_.stage != Activity::Stage::Ranking && (reward_waits_ || now_.number != Settings::Int(kLookedAt));
    });
    Update();
    if (Player().GetCurMapData()->IsActivityScene) Later(0, [] { ChangeMainScreen(); });
  }
  void OnFrame() override {
    if ((since_ += Time::UnscaledDelta()) >= 1) Update();
  }

 private:
  void Update() {
    since_ = 0;
    if (!leaves_ && Stranded()) Leave();
    const Activity before = std::exchange(now_, Activity::Now());
    ServiceUpManage::instance->curActivity = now_.number;
    Show("limitGamble", now_.stage != Activity::Stage::None);
    reward_waits_ = now_.Here() && std::ranges::any_of(now_.Milestones(), &Milestone::RewardWaits);
    if (now_.stage == before.stage) return;
    if (now_.stage != Activity::Stage::Open) Page::Close("UILimitActivityEntrance");  // it led there
    const bool open_here = now_.stage == Activity::Stage::Open && now_.Here();
    Picture("ico", now_.stage == Activity::Stage::Ranking ? "main_icon_01_paihangbang"
                   : now_.Here()                          ? "icon_ty_sjjm_xhqb"
                                                          : "main_icon_02_huodongchangjing");
    Show("openProcessBgImg", open_here);
    if (open_here) List("openProcessContent", "UIOpenPoint", now_.Milestones(), ShowPoint);
  }
  // Until it works: the connection may be lost just now.
  void Leave() {
    leaves_ = true;
    UpdateMapManager::Instance().ChangeScene(Activity::WayBack());
    Later(kAgainSeconds, [this] { Leave(); });
  }

  static void ShowPoint(const Widgets& point, const Milestone& milestone) {
    point.Show("PointBgImg", milestone.target > 0);
    point.ShowWhile("pointImg", [milestone] { return milestone.target > 0 && milestone.Reached(); });
    point.Show("processImg", milestone.next > 0);
    point.LiveFill("processImg", [milestone] { return milestone.TowardsNext(); });
  }

  // There are neither stars nor achievements nor gold to be had there, and a ranking in place of the tasks.
  static void ChangeMainScreen() {
    const Widgets main(ServiceUpManage::instance->uiMainInterface->object());
    for (const char* missing : {"Stars", "StarRewards", "RapidChangeButton"}) main.Show(missing, false);
    if (GameConfigs::ADVersion) return;
    main.Picture("TaskButton/ico", "main_icon_01_paihangbang");
    main.Text("TaskButton/Label", UIText("ActivityRank"));
  }

  void Enter() {
    if (PageFrame::OpenCode() != 0) return;
    Settings::SetInt(kLookedAt, now_.number);
    const char* page = now_.stage == Activity::Stage::Ranking ? "UILimitGambleRank"
                       : now_.Here()                          ? "UILimitGamble"
                                                              : "UILimitActivityEntrance";
    if (Page::Exists(page))
      Page::Open(page);
    else
      Fire("Msg_Tips", {UIText("FunctionNotOpen")});
  }

  Activity now_;
  float since_ = 0;  // seconds
  bool leaves_ = false, reward_waits_ = false;
};
ENGINE_COMPONENT(ActivityBar);
