#include "facilities/area.h"

#include <algorithm>

#include "facilities/facility_level.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "scene/region_data.h"
#include "world/layout/data_manager.h"

namespace {

enum CardEffect { Income = 1, AreaIncome = 3, BuildTime = 7, BuildPrice = 9 };

// "bar" of "bar_2"; a name without a number is a kind of its own.
std::string KindOf(const std::string& area) {
  const size_t end = area.rfind('_');
  const bool numbered = end != area.npos && std::ranges::any_of(area, [](unsigned char c) { return std::isdigit(c); });
  return numbered ? area.substr(0, end) : area;
}

std::string Cell(const RowData* row, const std::string& column) {
  return ExcelDataHelper::Instance().GetValue(row, column);
}
int Number(const RowData* row, const std::string& column) { return ToInt(Cell(row, column)); }

}  // namespace

bool AreaEmployeeAttribute::LacksStaff() const {
  if (!Finished() || needDayShiftMaxSum < 1) return false;
  return haveDayShiftSum < 1 || haveNightShiftSum < 1;
}

AreaEmployeeAttribute AreaOf(const std::string& name) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const GlobalDataManater& player = GlobalDataManater::Instance();
  const std::string& language = LocalizationManager::Instance().LanguageName();
  const RowData* row = tables.GetRow("SceneArea", {"area_id", name, "scene_id", player.CurMapId()});
  const RowData* staff = tables.GetRow("SceneAreaStaffSpecies", Cell(row, "staff_id"));
  const RowData* words = tables.GetRow("Launguage", "name", name);

  AreaEmployeeAttribute area;
  area.areaName = name;
  area.areaNameText = Cell(words, language);
  area.areaDescribe = Cell(words, "desc_" + language);
  area.areaIcon = Cell(row, "icon");
  area.areaBuildIco = Cell(row, "icon_building");
  area.areaFunctionIco = Cell(row, "icon_function");
  area.functionDescribe = Cell(row, "des_function_" + language);
  area.staff_type = Cell(row, "staff_type");
  area.staff_icon = Cell(row, "staff_icon");
  if (!area.staff_type.empty())
    area.staffName = Cell(tables.GetRow("Launguage", "name", area.staff_type), "desc_" + language);
  area.id = Number(row, "id");
  area.areaType = Number(row, "area_type");
  area.statisticsShowType = Number(row, "showType");
  area.listLevel = Number(row, "show_level");
  area.employPrice = Number(staff, "employ_price");
  area.settlementPrice = Number(staff, "settlement_price");
  area.staffExpenseCd = Number(row, "staff_expense_cd");
  area.needDayShiftMaxSum = area.needNightShiftSum = Number(row, "staff_max") / 2;
  area.staffCheck = Number(row, "staff_check") == 1;
  area.customerNum = Number(row, "customer_num");
  area.handleTime = Number(row, "handle_time");
  area.consumeOxygen = Number(row, "consume");

  const std::string id = std::to_string(area.id);
  area.buildPrice = player.GetCardValue(id, ToFloat(Cell(row, "price")), {BuildPrice});
  area.buildTotalTime = player.GetCardValue("", ToFloat(Cell(row, "build_time")), {BuildTime});
  float earnings = 0;
  for (const FacilityLevel& facility : FacilitiesOf(name)) {
    if (facility.level == 0) continue;
    area.goodsConsumeOxygen += facility.consume;
    if (facility.profitType == FacilityLevel::Cash) earnings += facility.profit;
  }
  area.curEarnings = player.GetCardValue(id, earnings, {Income, AreaIncome});

  if (const auto region = player.GetRegion(name)) {
    area.isBuilding = true;
    area.buildtimeRemaining = region->SurplusBuildTime;
    area.haveDayShiftSum = region->m_dayEmployeeNum;
    area.haveNightShiftSum = region->m_nightEmployeeNum;
  }
  return area;
}

std::vector<AreaKind> AreaKinds() {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const std::string& map = GlobalDataManater::Instance().CurMapId();
  std::vector<const RowData*> rows;
  for (const RowData* row : tables.GetRowList("SceneArea", "scene_id", map))
    if (Cell(row, "showInUI") != "0" && Cell(row, "area_id") != "other") rows.push_back(row);
  std::ranges::stable_sort(rows, std::greater(), [](const RowData* row) { return Number(row, "show_level"); });

  std::vector<AreaKind> kinds;
  for (const RowData* row : rows) {
    const std::string area = Cell(row, "area_id"), name = KindOf(area);
    auto kind = std::ranges::find(kinds, name, &AreaKind::name);
    if (kind == kinds.end()) kind = kinds.insert(kinds.end(), AreaKind{name, {}, 0});
    kind->areas.push_back(area);
  }
  for (AreaKind& kind : kinds) {
    // Built copies first, so that Next() is the first that isn't.
    const auto rest = std::ranges::stable_partition(
        kind.areas, [](const std::string& area) { return GlobalDataManater::Instance().GetRegion(area) != nullptr; });
    kind.built = static_cast<int>(kind.areas.size() - rest.size());
  }
  std::ranges::stable_partition(kinds, [](const AreaKind& kind) { return !kind.Complete(); });
  return kinds;
}
