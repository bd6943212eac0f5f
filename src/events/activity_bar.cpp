#include <fmt/format.h>

#include <algorithm>

#include "events/activity.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "scene/service_up_manage.h"
#include "start/update_map_manager.h"
#include "ui/page.h"
#include "ui/page_frame.h"

namespace {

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
    LiveText("nextProcessTxt", [this] {
      return now_.Here() ? FormatNumber("#,0", static_cast<double>(Player().ActivityTotalIncome)) : "";
    });
    ShowWhile("RedDot", [this] { return now_.number != Player().ActivityId; });  // never seen
    Update();
  }
  void OnFrame() override {
    if ((since_ += Time::UnscaledDelta()) >= 1) Update();
  }

 private:
  void Update() {
    since_ = 0;
    const Activity before = std::exchange(now_, Activity::Now());
    ServiceUpManage::instance->curActivity = now_.number;
    Show("limitGamble", now_.stage != Activity::Stage::None);
    if (now_.stage == before.stage) return;
    const bool over = before.stage == Activity::Stage::Open && before.Here();
    Picture("ico", now_.stage == Activity::Stage::Ranking ? "main_icon_01_paihangbang"
                   : now_.Here()                          ? "icon_ty_sjjm_xhqb"
                                                          : "main_icon_02_huodongchangjing");
    if (over) UpdateMapManager::Instance().ChangeScene(WayBack());
  }
  // After a restart nothing tells where he came from: then it is the newest of his other maps.
  static std::string WayBack() {
    if (!Player().PrevMapId.empty()) return Player().PrevMapId;
    const auto& maps = Player().m_mapDataDic;
    const auto newest = std::ranges::find(maps.rbegin(), maps.rend(), false, &MapData::IsActivityScene);
    return newest == maps.rend() ? "1" : (*newest)->MapId;
  }

  void Enter() {
    if (PageFrame::OpenCode() != 0) return;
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
};
ENGINE_COMPONENT(ActivityBar);
