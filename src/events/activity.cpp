/*
 * Finds the limited-time activity whose dates in the calendar take in the server's time, and
 * builds its milestones with their rewards. Now() takes a snapshot, whose row then leads Here() to
 * the activity's map and Milestones() to its tasks. Income and claimed chests are read from
 * Player().Activity at each call, so a milestone that a caller keeps still answers for the
 * present.
 */
#include "events/activity.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "frame/game_configs.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/number_format.h"
#include "player/activity_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/activity_calendar.h"
#include "ui/maps/update_map_manager.h"

namespace {

bool Allowed() {
  // A "deploy" of 0 lets everybody in; otherwise the player needs a map number of at least 2 and 3
  // stars on map "4".
  const GlobalDataManater& player = Player();
  return Row("Config", "2").Int("deploy") == 0 || (player.CurMapNum() >= 2 && player.GetMapData("4")->StarNum > 2);
}

}  // namespace

Activity Activity::Now() {
  if (GameConfigs::ADVersion || !Allowed()) return {};
  const int64_t now = Player().GetCurServerTimeStamp();
  for (const Row& row : Rows("ActivityCasino")) {
    const ActivityDates dates = DatesOf(row, now);
    if (now < dates.announced || now > dates.ends) continue;
    // With opens 1000, closes 2000 and ends 2500, time 1999 is Open with 1 second left and 2000 is
    // Ranking with 500.
    const auto [stage, until] = now < dates.opens    ? std::pair(Stage::Announced, dates.opens)
                                : now < dates.closes ? std::pair(Stage::Open, dates.closes)
                                                     : std::pair(Stage::Ranking, dates.ends);
    return {stage, ToInt(row.Id()), static_cast<int>(until - now), row};
  }
  return {};
}

bool Activity::Here() const { return stage != Stage::None && row.Text("open_scene") == Player().m_mapId; }

std::vector<Milestone> Activity::Milestones() const {
  std::vector<Milestone> all;
  const std::string& group = Row("ActivityCasinoScene", row.Text("open_scene")).Text("act_proc");
  for (const Row& milestone : Rows("ActivityCasinoTask", "group", group)) {
    const int target = milestone.Int("progress");
    // Relies on the table's order, as nothing is sorted here: targets 0, 100, 300 get next 100,
    // 300, 0.
    if (!all.empty()) all.back().next = target;
    all.push_back({static_cast<int>(all.size()) + 1, target, 0, milestone});
  }
  return all;
}

std::string Activity::Income() {
  return FormatNumber("#,0", static_cast<double>(Player().Activity->ActivityTotalIncome));
}

std::string Activity::WayBack() {
  const std::string before = engine::Settings::Text(UpdateMapManager::kBeforeActivity);
  return Player().GetMapData(before)->IsUnLock ? before : Player().LastestMapId();
}

bool Milestone::Reached() const { return Player().Activity->ActivityTotalIncome >= target; }

bool Milestone::Claimed() const { return std::ranges::count(Player().Activity->ActivityFinishedChests, number) > 0; }

float Milestone::TowardsNext() const {
  const int64_t income = Player().Activity->ActivityTotalIncome;
  if (income <= target) return 0;
  // Also catches the last milestone, whose next is 0, so the division below has a positive
  // divisor. Target 100, next 300 and income 150 give 0.25.
  if (income >= next) return 1;
  return static_cast<float>(income - target) / static_cast<float>(next - target);
}

Award Milestone::Reward() const {
  // The first filled column wins: diamonds, box, manager, then cards, whose count stands after the
  // '#'.
  if (const int diamonds = row.Int("zuan"); diamonds > 0) return {"hddc_icon_02_zuanshi", diamonds};
  if (row.Int("box") > 0) return {row.Text("box_picture"), 1};
  if (const int manager = row.Int("general"); manager > 0)
    return {Row("GeneralManager", manager).Text("manager_icon"), 1};
  const std::vector<std::string> card = row.List("card", '#');
  const int cards = card.size() > 1 ? ToInt(card[1]) : 0;
  return cards > 0 ? Award{"hddc_icon_02_kapai", cards} : Award{};
}
