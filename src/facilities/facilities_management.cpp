/*
 * Lists the map's areas by kind and lets the player build the next one of each, beside tabs for
 * staff and statistics. Refill makes the rows from AreaKinds() on opening and whenever a region is
 * unlocked; in between, the rows only watch cash and oxygen. Looking at an area moves the camera
 * and marks the area in the scene, which went_ remembers so that closing the window undoes it.
 */
#include <fmt/format.h>

#include <algorithm>

#include "facilities/area.h"
#include "facilities/facility_pages.h"
#include "facilities/money.h"
#include "frame/lessons.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/main_screen/main_button.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/camera_controller.h"
#include "world/scene_helper.h"

namespace {

// The order must match the buttons and panes handed to Tabs, as the values serve as indices there.
enum Tab { Build, Staff, Statistics };

bool Affordable(const AreaEmployeeAttribute& area) {
  return area.buildPrice <= Purse::Cash() && area.oxygen <= Purse::FreeOxygen();
}

// A row stands for a whole kind but shows the price and needs of its next area. When all are
// built, Next() stays at the last one, so there is still something to show.
void FillBuildRow(const Widgets& row, const AreaKind& kind) {
  const AreaEmployeeAttribute next = AreaOf(kind.Next());
  const int oxygen = next.oxygen;
  const bool complete = kind.Complete();
  row.Picture("ico", next.areaIcon);
  // With two of three built it ends in "(2/3)"; areas under construction count as built.
  row.Text("titleText", fmt::format("{} ({}/{})", kind.Title(), kind.built, kind.areas.size()));
  row.Text("areaDescribeText", next.areaDescribe);
  row.Text("greenbackText", FormatNumber("0,0.##", next.buildPrice));
  row.Text("needOxygenText", std::to_string(oxygen));
  row.Show("consumeText", oxygen > 0 && !complete);
  // Complete means that nothing is left to begin, ready that nothing is still under construction.
  // A kind with its last area in progress is complete but not ready, and gets the clock.
  const bool ready = std::ranges::all_of(kind.areas, [](const std::string& area) { return AreaOf(area).Finished(); });
  row.Picture("achieveImage", ready ? "tick" : "icon_ty_ddsj");  // a clock while it is being built
  row.Show("achieveImage", complete);
  row.Show("buildButton", !complete);
  row.ShowWhile("oxygenDeficiencyTf", [oxygen, complete] { return !complete && oxygen > Purse::FreeOxygen(); });
  if (!complete) row.EnableWhile("buildButton", [next] { return Affordable(next); });
}

// Both buttons open the same window; the first value given picks the tab.
const MainButton kStatistics("StatisticsButton", {.page = "facilitiesManagement", .given = {true, ""}});
const MainButton kAreas("FacilitiesButton", {.page = "facilitiesManagement", .given = {false, ""}});

}  // namespace

// The window with all areas of the map: what can be built, who works where, what it brings. Given: whether it opens on
// the statistics, and an area whose row is marked.
class FacilitiesManagement final : public Page {
 public:
  void OnStart() override {
    const bool statistics = GivenCount() > 0 && Given<bool>(0);
    if (GivenCount() > 1) wanted_ = Given<std::string>(1);
    // PositionAreaGoto has already turned the camera to the wanted area before opening this
    // window, so closing must turn it back even if no row is clicked.
    went_ = !wanted_.empty();
    Tabs({"BuildPageButton", "EmployeePageButton", "StatisticalDataPageButton"}, {"Build", "Staff", "Statistics"},
         statistics ? Tab::Statistics : Tab::Build);
    Text("Title", UIText("ResortTitle"));
    Click("closeBtn", [this] { Close(); });
    LiveText("oxygenValText", [] {
      const auto map = Player().GetCurMapData();
      return fmt::format("{}/{}", map->OxygenNum, map->MaxOxygenNum);
    });
    LiveText("staffValText", [] { return std::to_string(Player().GetCurMapData()->TotalEmployNum()); });
    LiveText("allExpenseText",
             [] { return CashText(Player().GetCurMapData()->EmployeePay, true) + UIText("singleDay"); });
    On("Msg_unlockRegionSuccess", [this](const Values&) { Refill(); });
    Refill();
    if (went_) Later(0, [this] { BringUpWanted(); });
    Put("employeeList", Named("Staff"));
    // Only read here; the flag is spent in OnDestroy, when the window closes.
    if (UiDataManager::Instance().playerSaveData.isFirstOpenBuildPage && !statistics)
      Later(0.4f, [this] { PointAtBuilding(); });
    Lessons::Tell("Msg_TutorialOpenBuildUI");
  }

  void OnDestroy() override {
    if (went_) {
      SceneHelper::Instance().DisableHightLight();
      SceneHelper::Instance().SetRegionHighLight("", false);
      if (CameraController::Instance) CameraController::Instance->ResetPos();
    }
    UiDataManager::Instance().FirstTime(&PlayerSaveData::isFirstOpenBuildPage);
  }

 private:
  void BringUpWanted() const {
    const auto kinds = AreaKinds();
    const auto wanted = std::ranges::find_if(
        kinds, [this](const AreaKind& kind) { return std::ranges::count(kind.areas, wanted_) > 0; });
    // Rows are made in the order of AreaKinds(), so a position in that list is also the row's
    // child index. PointAtBuilding relies on the same.
    if (wanted != kinds.end()) Widgets(Named("BuildRows")->Child(static_cast<int>(wanted - kinds.begin()))).BringUp();
  }

  // At the first area that the player can pay for.
  void PointAtBuilding() const {
    if (Lessons::IsTutorial || Pointing::IsShowingFinger()) return;
    const auto kinds = AreaKinds();
    // Kinds that are complete are skipped, since their Next() is an area already owned. Without an
    // affordable one no finger appears.
    const auto first = std::ranges::find_if(
        kinds, [](const AreaKind& kind) { return !kind.Complete() && Affordable(AreaOf(kind.Next())); });
    if (first == kinds.end()) return;
    const auto row = Named("BuildRows")->Child(static_cast<int>(first - kinds.begin()));
    Pointing::ShowFinger(row->Find("buildButton"));
  }

  void Refill() {
    List("BuildRows", "singleFacilityItem", AreaKinds(), [this](const Widgets& row, const AreaKind& kind) {
      FillBuildRow(row, kind);
      row.Show("outlineBorderIco", std::ranges::count(kind.areas, wanted_) > 0);
      // Each row keeps the name of the area that was next when it was filled, which is why an
      // unlocked region calls for a Refill.
      row.Click("", [this, area = kind.Next()] { GoTo(area); });
      row.Click("buildButton", [this, area = kind.Next()] { BuildArea(area); });
    });
  }

  void GoTo(const std::string& area) {
    went_ = true;
    ToDesignatedArea(area);
  }

  void BuildArea(const std::string& name) {
    const AreaEmployeeAttribute area = AreaOf(name);
    // Checked afresh, because the area may have been begun or the cash spent since the row was
    // filled.
    if (area.Owned() || !Affordable(area) || Awaiting(SocketMessage::Net_unlockRegion)) return;
    Send({SocketMessage::Net_unlockRegion, std::to_string(area.id)}, this, [this, name](bool granted) {
      // A refusal changes nothing; ribbons and camera wait for the server's consent.
      if (!granted) return;
      ThrowRibbons();
      GoTo(name);
    });
  }

  std::string wanted_;  // area that is marked from the beginning
  bool went_ = false;   // the camera looks at an area, which is marked
};
ENGINE_COMPONENT(FacilitiesManagement);
