/*
 * Shows an area's facilities with one of them chosen, and sells that one's next level. Choose sets
 * the place, Refill reads the layout and fills the list, and ShowChosen renews upgrade_, on which
 * the price, the button and the oxygen warning depend. A purchase comes back as a message, after
 * which the list and the scene are refreshed. The panel also moves the camera and highlights, and
 * restores both when it closes.
 */
#include <fmt/format.h>

#include <algorithm>

#include "engine/ui.h"
#include "facilities/area.h"
#include "facilities/chip_room_hint.h"
#include "facilities/facility_level.h"
#include "facilities/upgrade.h"
#include "frame/lessons.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/camera_controller.h"
#include "world/layout/data_manager.h"
#include "world/scene_helper.h"

namespace {

// "120" with 30 added becomes "120" and a coloured "+30". A negative change brings its own minus
// sign, and 0 leaves the text plain.
std::string Added(const std::string& now, float added, const char* color) {
  if (added == 0) return now;
  const std::string more = FormatNumber(added < 1000 ? "0.#" : "0,0.#", added);
  return fmt::format("{}<color={}>{}{}</color>", now, color, added > 0 ? "+" : "", more);
}

std::string PriceText(float price) { return FormatNumber(price > 10 ? "0,0.##" : "#,0.##", price); }

// The levels of one facility share a list, so a task naming its level 3 row still finds it while
// it stands at level 1.
int ListOf(int level_row) { return Row("SceneAreaFacilityLevel", level_row).Int("list_id"); }

}  // namespace

// The panel of one area: what stands in it and what its next levels bring, and its staff. Given: the area, and the
// level row of a facility that a task asks for (-1: none).
class GoodsProperty final : public Page {
 public:
  void OnStart() override {
    area_ = Given<std::string>(0);
    const AreaEmployeeAttribute area = AreaOf(area_);
    Text("Title", area.areaNameText);
    // Reached() ends the counter's lead as it answers, so it is asked only for the chip room. It
    // comes before ForTask(), and the lead ends even when a task opened the panel.
    const bool learns = area_ == "chip_room" && ChipRoomHint::instance->Reached() && !ForTask();
    const bool lacks_staff = area.LacksStaff() && !ForTask();
    // Tab 1 is the staff. A task concerns a facility, so it keeps the panel on the first tab.
    Tabs({"serviceButton", "employeeButton"}, {"Facilities", "Staff"}, lacks_staff || learns ? 1 : 0);
    // Without places for staff there is nothing to switch to, and both tab buttons go.
    for (const char* tab : {"serviceButton", "employeeButton"}) Show(tab, area.needDayShiftMaxSum > 0);
    Put("areaFigures", Named("Inside"), {area_});
    Put("employeePageManagement", Named("Staff"), {area_});
    if (learns) Later(0.5f, [this] { PointAtHiring(); });
    Click("closeBtn", [this] { Close(); });
    Click("levelUpButton", [this] { LevelUp(); });
    // These conditions read upgrade_ through the page, so they follow each new choice without
    // being set again.
    EnableWhile("levelUpButton", [this] { return upgrade_.Possible(); });
    ShowWhile("OxygenDeficiency", [this] { return upgrade_.LacksOxygen(); });
    On("Msg_upgradeSuccess", [this](const Values& args) {
      if (args.at(0).As<std::string>() == area_) Lessons::Tell("Msg_TutorialClickUpgradeBtn");
      Later(0, [this] {  // once the layout has the new level
        Refill();
        ShowInScene(false);
      });
    });
    // FirstToShow searches this list, so it has to be filled before Choose does its own Refill.
    facilities_ = FacilitiesOf(area_);
    Choose(FirstToShow(), true);
    Later(0, [this] { ScrollTo(chosen_); });
    ShowAround();
  }

  void OnDestroy() override {
    SceneHelper::Instance().DisableHightLight();
    SceneHelper::Instance().SetRegionHighLight("", false);
    if (CameraController::Instance) CameraController::Instance->ResetPos();
  }

 private:
  // The -1 that stands for no task fails this test, as 0 would.
  bool ForTask() const { return Given<int>(1) > 0; }

  void PointAtHiring() {
    if (Pointing::IsShowingFinger()) return;
    Pointing::ShowFinger(Named("employButton"), false);
    On("Msg_employSuccess", [](const Values&) { Pointing::HideFinger(); });
  }

  int FirstToShow() const {
    const auto wanted = std::ranges::find_if(facilities_, [this](const FacilityLevel& facility) {
      return ForTask() && ListOf(facility.itemId) == ListOf(Given<int>(1));
    });
    // Falls back to the first facility, both without a task and when the task's facility isn't in
    // this area.
    return wanted == facilities_.end() ? 0 : static_cast<int>(wanted - facilities_.begin());
  }

  void Refill() {
    facilities_ = FacilitiesOf(area_);
    const float progress = UpgradeProgress(facilities_);
    Fill("progressBarIco", progress);
    if (progress >= 1) Picture("progressBarIco/Back/Fill", "bar_full");
    int place = 0;
    List("Goods", "GoodsAttribute", facilities_, [&](const Widgets& row, const FacilityLevel& facility) {
      // Counts along with the rows, as the callback gets no index; the click below keeps its own
      // copy.
      const int index = place++;
      // The chosen one takes "03" whether built or not; of the others, built ones take "01" and
      // the rest "02".
      row.Picture("goodsIco", facility.icon + (index == chosen_ ? "03" : facility.Built() ? "01" : "02"));
      row.Show("selectBox", index == chosen_);
      row.Show("levelRect", facility.Built());
      row.Text("levelText", std::to_string(facility.level));
      // The mark vanishes at the last level, where NextLevel finds no row.
      row.Show("addImage", static_cast<bool>(NextLevel(facility)));
      row.Picture("addImage", facility.Built() ? "icon_ty_ksj" : "icon_ty_kgm");
      row.Click("", [this, index] {
        Choose(index, false);
        if (leads_) PointAt(Named("levelUpButton"));
      });
    });
    // Must come before the two lines below, which would otherwise judge by the facility chosen
    // before.
    if (!facilities_.empty()) ShowChosen(facilities_[chosen_]);
    Show("upFinish", !upgrade_.next);
    Show("levelUpButton", static_cast<bool>(upgrade_.next));
  }

  void ShowChosen(const FacilityLevel& now) {
    upgrade_ = {now};
    Text("goodsName", now.name);
    Text("summarizeText", now.describe);
    Text("levelText", fmt::format("Lv {}/{}", now.level, now.maxLevel));
    Picture("bigIco", now.icon + "01");
    Picture("profitIco", now.profitType == FacilityLevel::Oxygen ? "icon_ty_hyl"
                         : now.profitType == FacilityLevel::Time ? "icon_ty_ddsj"
                                                                 : "icon_ty_sjjm_xhqb");
    // An unbuilt facility carries the values of its first level, but brings nothing yet, so its
    // present profit and oxygen are given as 0.
    Text("greenBackVal", Added(Sum(now.Built() ? now.profit : 0), upgrade_.Profit(), "#089F7F"));
    Text("oxygenValText",
         Added(std::to_string(now.Built() ? now.consume : 0), static_cast<float>(upgrade_.Oxygen()), "#fc4716"));
    Widgets(Named("levelUpButton")).Text("Label", UIText(now.Built() ? "LevelUp" : "Build"));
    Text("levelUpValText", PriceText(upgrade_.next.upPrice));
    Picture("greenBackUpIco", upgrade_.next.forDiamonds ? "icon_ty_zs" : "icon_ty_qb");
  }

  // `enter` is true only when the panel opens. That choice isn't the player's own, so the lesson
  // isn't told of it.
  void Choose(int place, bool enter) {
    chosen_ = place;
    Refill();
    ShowInScene(enter);
    if (!enter) Lessons::Tell("Msg_TutorialSelectItem");
  }

  // The chosen facility glows; one that isn't built yet appears as it will be.
  void ShowInScene(bool enter) const {
    if (facilities_.empty()) return;
    const auto& items = DataManager::Instance().MapDetails.MapItemDetails.at(area_);
    // Layout and facilities_ have the same order, so chosen_ fits both. The second value is false
    // here, whereas Construction passes true to raise the level in earnest.
    DataManager::Instance().GetModelUpgradeID(items[chosen_], false, 1, false);
    if (CameraController::Instance)
      CameraController::Instance->LookModel(facilities_[chosen_].facilitiesId, enter, nullptr);
  }

  void ScrollTo(int place) const {
    const auto last = static_cast<float>(facilities_.size()) - 1;
    // Place 2 of 5 facilities scrolls to 2 / 4 = 0.5. With a single one there is nothing to
    // scroll, and the test avoids dividing by 0.
    if (last > 0) Named("List")->Get<engine::ScrollView>()->SetHorizontalPosition(static_cast<float>(place) / last);
  }

  // A finger leads to what a task asks for, from there to the button and then out again. The first visit to the place
  // where guests arrive has one too.
  void ShowAround() {
    leads_ = ForTask();
    // leads_ is tested first, so a visit for a task doesn't use up the first arrival.
    if (!facilities_.empty() && (leads_ || IsFirstArrival())) PointAt(Named("Goods")->Child(chosen_));
  }
  bool IsFirstArrival() const {
    return (area_ == "parking_area" || area_ == "ship_area") && !Lessons::IsTutorial &&
           UiDataManager::Instance().FirstTime(&PlayerSaveData::isFirstOpenParkingInterface);
  }
  void PointAt(Ref<Object> widget) {
    Later(0.4f, [widget] {
      // Looked at after the delay, since another finger may have appeared meanwhile; that one is
      // left alone.
      if (!Pointing::IsShowingFinger()) Pointing::ShowFinger(widget);
    });
  }

  void LevelUp() {
    if (!upgrade_.Possible() || Awaiting(SocketMessage::Net_upgrade)) return;
    // The finger moves on to the close button once, as the exchange ends the lead. If cash is
    // lacking, leads_ is kept for a later try.
    if (!upgrade_.LacksCash() && std::exchange(leads_, false)) PointAt(Named("closeBtn"));
    upgrade_.Buy(this);
  }

  std::string area_;
  std::vector<FacilityLevel> facilities_;
  int chosen_ = 0;
  Upgrade upgrade_{{}, {}};  // of the chosen one
  bool leads_ = false;       // through a task
};
ENGINE_COMPONENT(GoodsProperty);
