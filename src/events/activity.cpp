#include "events/activity.h"

#include "frame/game_configs.h"
#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/activity_calendar.h"

namespace {

bool Allowed() {
  const GlobalDataManater& player = GlobalDataManater::Instance();
  return Row("Config", "2").Int("deploy") == 0 || (player.CurMapNum() >= 2 && player.GetMapData("4")->StarNum > 2);
}

}  // namespace

Activity Activity::Now() {
  if (GameConfigs::ADVersion || !Allowed()) return {};
  const int64_t now = Player().GetCurServerTimeStamp();
  for (const Row& row : Rows("ActivityCasino")) {
    const ActivityDates dates = DatesOf(row, now);
    if (now < dates.announced || now > dates.ends) continue;
    const auto [stage, until] = now < dates.opens    ? std::pair(Stage::Announced, dates.opens)
                                : now < dates.closes ? std::pair(Stage::Open, dates.closes)
                                                     : std::pair(Stage::Ranking, dates.ends);
    return {stage, ToInt(row.Id()), static_cast<int>(until - now), row};
  }
  return {};
}

bool Activity::Here() const { return stage != Stage::None && row.Text("open_scene") == Player().m_mapId; }

std::vector<Row> Activity::Milestones() const {
  return Rows("ActivityCasinoTask", "group", Row("ActivityCasinoScene", row.Text("open_scene")).Text("act_proc"));
}
