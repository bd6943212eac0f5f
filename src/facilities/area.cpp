/*
 * Gathers what is known of an area into one record and groups the areas of the current map into
 * kinds. AreaOf() reads the tables, applies the player's cards and manager, sums up the built
 * facilities and at last adds the state of the region, if there is one. AreaKinds() needs only
 * table rows and whether a region exists; Title() alone goes through AreaOf(), for the name. The
 * results are snapshots, so a caller has to fetch them again after a change.
 */
#include "facilities/area.h"

#include <algorithm>

#include "facilities/facility_level.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "net/whole.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/region_data.h"
#include "rules/building_cost.h"
#include "rules/staff_places.h"

namespace {

// "bar" of "bar_2"; a name without a number is a kind of its own.
std::string KindOf(const std::string& area) {
  const size_t end = area.rfind('_');
  // A name such as "pool_bar" has no digit and stays whole.
  const bool numbered = end != area.npos && std::ranges::any_of(area, [](unsigned char c) { return std::isdigit(c); });
  return numbered ? area.substr(0, end) : area;
}

}  // namespace

bool AreaEmployeeAttribute::LacksStaff() const {
  // The weaker shift decides. With staffCheck each shift needs the full staffLimit; without it one
  // person is enough if the limit is above 0, as the comparison yields 1. For a limit of 3 and
  // shifts of 3 and 2, staff is lacking only with staffCheck.
  return Finished() && std::min(haveDayShiftSum, haveNightShiftSum) < (staffCheck ? staffLimit : staffLimit > 0);
}

AreaEmployeeAttribute AreaOf(const std::string& name) {
  const GlobalDataManater& player = Player();
  const std::string& language = LocalizationManager::Instance().LanguageName();
  const Row row = Row::With("SceneArea", {{"area_id", name}, {"scene_id", player.m_mapId}});
  const Row staff("SceneAreaStaffSpecies", row.Text("staff_id"));
  const Row words = Row::With("Launguage", {{"name", name}});

  AreaEmployeeAttribute area;
  area.areaName = name;
  area.areaNameText = words.Text(language);
  area.areaDescribe = words.Text("desc_" + language);
  area.areaIcon = row.Text("icon");
  area.areaBuildIco = row.Text("icon_building");
  area.areaFunctionIco = row.Text("icon_function");
  area.functionDescribe = row.Text("des_function_" + language);
  area.staff_type = row.Text("staff_type");
  area.staff_icon = row.Text("staff_icon");
  if (!area.staff_type.empty())
    area.staffName = Row::With("Launguage", {{"name", area.staff_type}}).Text("desc_" + language);
  area.id = row.Int("id");
  area.areaType = row.Int("area_type");
  area.statisticsShowType = row.Int("showType");
  area.listLevel = row.Int("show_level");
  area.employPrice = staff.Int("employ_price");
  area.settlementPrice = staff.Int("settlement_price");
  area.staffExpenseCd = row.Int("staff_expense_cd");
  area.needDayShiftMaxSum = area.needNightShiftSum = StaffPlaces(row);
  area.staffCheck = row.Int("staff_check") == 1;
  area.customerNum = row.Int("customer_num");
  area.handleTime = row.Int("handle_time");
  area.oxygen = row.Int("consume");

  const std::string id = std::to_string(area.id);
  area.buildPrice = player.Cards->GetCardValue(id, row.Float("price"), {CardEffect::BuildPrice});
  area.buildTotalTime =
      BuildingSeconds(row, player.HiredManager(ManagerType::buildType),
                      [&](float time, CardEffect kind) { return player.Cards->GetCardValue("", time, {kind}); });
  float earnings = 0;
  int tables = 0;
  for (const FacilityLevel& facility : FacilitiesOf(name)) {
    if (facility.level == 0) continue;
    // Comes on top of the area's own consumption, set from the table above.
    area.oxygen = Plus(area.oxygen, facility.consume);
    if (facility.profitType == FacilityLevel::Cash) earnings += facility.profit;
    if (facility.needsStaff) ++tables;
  }
  area.staffLimit = StaffWithWork(row, tables);
  // Cards work on the sum of all cash profits, not on each facility.
  area.curEarnings = player.Cards->GetCardValue(id, earnings, {CardEffect::Income, CardEffect::AreaIncome});

  // Without a region the fields below keep their defaults. isBuilding follows from the region's
  // existence alone, even with no build time left.
  if (const auto region = player.GetRegion(name)) {
    area.isBuilding = true;
    area.buildtimeRemaining = region->SurplusBuildTime;
    area.haveDayShiftSum = region->m_dayEmployeeNum;
    area.haveNightShiftSum = region->m_nightEmployeeNum;
  }
  return area;
}

std::string AreaKind::Title() const {
  std::string title = AreaOf(areas.front()).areaNameText;
  // Copies share a title, so "Bar 2" becomes "Bar"; a kind with a single area keeps its name
  // unchanged.
  if (areas.size() > 1) title.resize(title.find_last_not_of(" 0123456789") + 1);
  return title;
}

std::vector<AreaKind> AreaKinds() {
  const std::string& map = Player().m_mapId;
  std::vector<Row> rows;
  for (const Row& row : Rows("SceneArea", "scene_id", map))
    if (row.Text("showInUI") != "0" && row.Text("area_id") != "other") rows.push_back(row);
  // Highest show_level first; equal levels keep the order of the table. Kinds take their order
  // from this, by their first area.
  std::ranges::stable_sort(rows, std::greater(), [](const Row& row) { return row.Int("show_level"); });

  std::vector<AreaKind> kinds;
  for (const Row& row : rows) {
    const std::string area = row.Text("area_id"), name = KindOf(area);
    auto kind = std::ranges::find(kinds, name, &AreaKind::name);
    if (kind == kinds.end()) kind = kinds.insert(kinds.end(), AreaKind{name, {}, 0});
    kind->areas.push_back(area);
  }
  for (AreaKind& kind : kinds) {
    // Built copies first, so that Next() is the first that isn't.
    const auto rest = std::ranges::stable_partition(
        kind.areas, [](const std::string& area) { return Player().GetRegion(area) != nullptr; });
    // rest holds the copies not yet built: of 3 copies with 2 in rest, 1 is built.
    kind.built = static_cast<int>(kind.areas.size() - rest.size());
  }
  // Complete kinds go last; within both groups the order from above stays.
  std::ranges::stable_partition(kinds, [](const AreaKind& kind) { return !kind.Complete(); });
  return kinds;
}
