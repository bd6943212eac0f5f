/*
 * Builds three lists of the map's finished areas, one for each kind, and shows sums for the whole
 * map above them. RowsOf works out the income of each area less its wages and marks the best
 * earner, and FillRow puts one such line on the screen. The index of the open list is shared
 * between the tabs and the promote button. Both ways out of the page go through LeaveFor, which
 * clears the panel away before the next step runs.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "facilities/area.h"
#include "facilities/facility_level.h"
#include "facilities/facility_pages.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "ui/page.h"
#include "world/scene_helper.h"

namespace {

// The order of kRows, of the incomes in OnStart and of the tabs has to match: index i stands for
// type i + 1 everywhere.
constexpr int kLists = 3;  // rooms and parking, games, services: column "showType" less one
constexpr std::array kRows = {"RoomRows", "GameRows", "ServiceRows"};
const engine::Color kLoss{0.77f, 0.17f, 0.09f, 1}, kGain{0.23f, 0.18f, 0.14f, 1};

struct Line {
  AreaEmployeeAttribute area;
  float income = 0;  // of a game day, less the wages
  bool best = false;
};

// "08_00|20_00" as "AM:08:00  PM:08:00"; the hours of income, else those of the shifts.
std::string Hours(const AreaEmployeeAttribute& area) {
  const Row row("SceneArea", area.id);
  std::string times = row.Text("earnTime");
  if (times.empty() || times == "0") times = row.Text("payTime");
  std::string text;
  for (const std::string& time : ToStrArray2(times, '|')) {
    const size_t minutes = time.find('_');
    // A piece without "_" is no time and is skipped, so a text without any valid time gives an
    // empty string.
    if (minutes == time.npos) continue;
    const int hour = ToInt(time.substr(0, minutes));
    // Adding 11 before the remainder makes midnight and noon read 12 instead of 0: hour 0 gives
    // AM:12, 12 gives PM:12 and 13 gives PM:01. The minutes are copied as they are written.
    text += fmt::format("{}{}:{:02}:{}", text.empty() ? "" : "  ", hour < 12 ? "AM" : "PM", (hour + 11) % 12 + 1,
                        time.substr(minutes + 1));
  }
  return text;
}

std::vector<Line> RowsOf(int type) {
  std::vector<Line> rows;
  for (const AreaKind& kind : AreaKinds()) {
    for (const std::string& name : kind.areas) {
      const AreaEmployeeAttribute area = AreaOf(name);
      if (!area.Finished() || area.statisticsShowType != type) continue;
      const int wages = Times(area.DailyWage(), Plus(area.haveDayShiftSum, area.haveNightShiftSum));
      const float income = Player().GetCurMapData()->IncomeOf(*Player().GetRegion(name));
      rows.push_back({area, income - static_cast<float>(wages)});
    }
  }
  // Of equal earners the first one is taken. It gets the mark only if it makes a profit, so a list
  // where each area loses money has no best one; an empty list yields end() and must not be
  // touched.
  const auto best = std::ranges::max_element(rows, {}, &Line::income);
  if (best != rows.end()) best->best = best->income > 0;
  return rows;
}

}  // namespace

// What the areas of the map bring in a game day.
class StatisticalDataPage final : public Page {
 public:
  void OnStart() override {
    const auto map = Player().GetCurMapData();
    const float net = map->TotalIncome - map->EmployeePay;
    Text("payrollCostsText", CashText(map->EmployeePay));
    Text("dailyEarningsText", CashText(net));
    Tint("dailyEarningsText", net < 0 ? kLoss : kGain);
    Text("receptionValText", std::to_string(map->CurrentCapacity));
    const std::array income = {map->ParkIncome, map->GambleIncome, map->ServiceIncome};
    // The services, or while there are none the list that earns most.
    if (RowsOf(shown_ + 1).empty()) shown_ = static_cast<int>(std::ranges::max_element(income) - income.begin());
    for (int i = 0; i < kLists; ++i) {
      Text(fmt::format("benefits{}", i + 1), CashText(income[i]));
      List(kRows[i], "facilityDataItem", RowsOf(i + 1), FillRow);
    }
    Tabs({"roomPageButton", "entertainmentPageButton", "servicePageButton"}, {"Rooms", "Games", "Services"}, shown_,
         [this](int list) { shown_ = list; });
    Click("promoteButton", [this] {
      // The number is copied into the next step, which therefore needs nothing from the page once
      // LeaveFor has destroyed the panel.
      const int type = shown_ + 1;
      LeaveFor([type] { GetAreaTypeMinimumIncomeArea(type); });
    });
  }

 private:
  static void FillRow(const Widgets& row, const Line& data) {
    const AreaEmployeeAttribute& area = data.area;
    const float progress = UpgradeProgress(FacilitiesOf(area.areaName));
    row.Picture("ico", area.areaIcon);
    row.Text("nameText", area.areaNameText);
    row.Text("oxygenVal", std::to_string(area.oxygen));
    row.Text("greenBackVal", CashText(data.income));
    row.Tint("greenBackVal", data.income < 0 ? kLoss : kGain);
    row.Show("LossRt", data.income < 0);
    row.Show("earningPositionRt", data.best);
    row.Text("timeValText", Hours(area));
    row.Fill("progressBarIco", progress);
    if (progress >= 1) row.Picture("progressBarIco/Back/Fill", "bar_full");
    // The cast cuts off the fraction, so 0.999 reads 99% and 100% does not appear before the bar
    // is really full.
    row.Text("progressBarText", fmt::format("{}%", static_cast<int>(progress * 100)));
    row.Click("gotoButton", [name = area.areaName] { LeaveFor([name] { PositionAreaGoto(name); }); });
  }

  // Without its way out, as the panel that follows needs the room.
  static void LeaveFor(const std::function<void()>& next) {
    Destroy(Find("facilitiesManagement"));
    SceneHelper::Instance().SetRegionHighLight("", false);
    next();
  }

  // Index of the open list, from 0; 2 is the services, type 3 in the table.
  int shown_ = 2;
};
ENGINE_COMPONENT(StatisticalDataPage);
