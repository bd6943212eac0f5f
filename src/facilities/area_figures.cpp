/*
 * Shows the figure cells at the head of one area's panel and keeps them current while it is open.
 * The area's name picks a look, which decides the cells; live texts then re-read player and map
 * data by themselves. Earnings and oxygen change only through Refill, which runs at the start and
 * after an upgrade in this area, and lets a changed cell flourish while the earnings roll to their
 * new value.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "facilities/area.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/page.h"
#include "world/layout/data_manager.h"
#include "world/models/model_type.h"
#include "world/points/point_manager.h"

namespace {

constexpr float kRollSeconds = 0.2f;

// What counts in an area, by a part of its name: the first that fits.
struct Look {
  std::string_view name;
  std::vector<const char*> cells;
  bool a_day = false;  // its earnings don't depend on the number of guests served
};
const Look kLooks[] = {
    {"oxygen_room", {"oxygenCell"}},
    {"parking_area", {"earningsCell", "carCell", "timeCell"}, true},
    {"ship_area", {"earningsCell", "carCell", "timeCell"}, true},
    {"service_table", {"earningsCell", "oxygenCell", "staffCell"}},
    {"manager_area", {"earningsCell", "oxygenCell"}},
    {"vip_room", {"earningsCell", "oxygenCell", "staffCell"}, true},
    {"guest_room", {"earningsCell", "oxygenCell"}, true},
    {"", {"earningsCell", "oxygenCell", "timeCell", "staffCell"}},
};

// The result of the search is used without a test, so the table must keep an entry that fits any
// name.
const Look& LookOf(const std::string& area) {
  return *std::ranges::find_if(kLooks, [&](const Look& look) { return area.find(look.name) != area.npos; });
}

// Guests play at machines without any staff.
bool HasMachines(const std::string& area) {
  return area.find("slot_machine") != area.npos || area.find("pull_machine") != area.npos;
}

// Counts tables that are built, since level 0 means a place still empty. An area that the layout
// doesn't hold makes at() throw.
int Machines(const std::string& area) {
  const auto& items = DataManager::Instance().MapDetails.MapItemDetails.at(area);
  return static_cast<int>(std::ranges::count_if(items, [](const auto& item) {
    return item->FunctionType == static_cast<int>(ModelType::Table) && item->ModelLevel > 0;
  }));
}

}  // namespace

// The figures at the head of an area's panel: what it earns, uses and serves. Given: the area.
class AreaFigures final : public Page {
 public:
  void OnStart() override {
    area_ = Given<std::string>(0);
    const AreaEmployeeAttribute area = AreaOf(area_);
    const Look& look = LookOf(area_);
    for (const char* cell : look.cells) Show(cell);
    // Must follow the loop, because it takes back a cell that the look has just shown.
    if (area.needDayShiftMaxSum == 0 && !HasMachines(area_)) Show("staffCell", false);
    if (area_ == "ship_area") Picture("carCell/ico", "icon_ty_boat");
    Text("timeEfficiencyText", std::to_string(area.handleTime) + UIText("secondText"));
    LiveText("carValText", [] {
      const GlobalDataManater& player = Player();
      return fmt::format("{}/{}", player.CurCarNum, player.ParkNum);
    });
    // The same cell has three meanings: built machines, guest points where no staff is needed, or
    // guests served by the larger shift. With 2 by day, 4 by night and 3 guests each, it is 4 × 3
    // = 12.
    LiveText("staffValText", [name = area_, each = area.customerNum, staffed = area.needDayShiftMaxSum > 0] {
      if (HasMachines(name)) return std::to_string(Machines(name));
      if (!staffed) return std::to_string(PointManager::GetAllMovePointTran(name, NPCPointType::GuestPoint).size());
      const auto map = Player().GetCurMapData();
      const int staff = std::max(map->CurEmployNum(name, WorkType::daytime), map->CurEmployNum(name, WorkType::night));
      return std::to_string(Times(staff, each));
    });
    // Going from 100 to 200, it shows 150 after 0.1 seconds. The cap at 1 holds the text at the
    // new value once the roll is over.
    LiveText("greenBackValText", [this, a_day = look.a_day] {
      const auto part = static_cast<float>((Time::Real() - rolls_since_) / kRollSeconds);
      return CashText(std::lerp(from_, earnings_, std::min(part, 1.0f))) + (a_day ? UIText("singleDay") : "");
    });
    Refill();
    // The first Refill leaves 0 here, and without this line the panel would open with earnings
    // rolling up from nothing.
    from_ = earnings_;
    On("Msg_upgradeSuccess", [this](const Values& args) {
      if (args.at(0).As<std::string>() == area_) Later(0, [this] { Refill(); });  // once the layout has the new level
    });
  }

 private:
  void Refill() {
    const AreaEmployeeAttribute area = AreaOf(area_);
    const auto map = Player().GetCurMapData();
    const std::string oxygen =
        area_ == "oxygen_room" ? fmt::format("{}/{}", map->OxygenNum, map->MaxOxygenNum) : std::to_string(area.oxygen);
    // Both comparisons need the old values, so they come before the fields are overwritten.
    // Earnings shine only when they grow, oxygen on any change of its text.
    Shine("earningsCell", area.curEarnings > earnings_);
    Shine("oxygenCell", oxygen != oxygen_);
    Text("allOxygenValText", oxygen);
    oxygen_ = oxygen;
    from_ = earnings_;
    earnings_ = area.curEarnings;
    rolls_since_ = Time::Real();
  }

  // oxygen_ is empty until the first Refill has ended, which keeps the cells still on opening.
  // Cells that the look leaves hidden are passed over too.
  void Shine(const char* cell, bool rises) const {
    if (rises && !oxygen_.empty() && Named(cell)->ActiveInScene()) Put("UiFlourishAnim", Named(cell));
  }

  std::string area_, oxygen_;
  float earnings_ = 0, from_ = 0;  // as shown now and before
  double rolls_since_ = 0;
};
ENGINE_COMPONENT(AreaFigures);
