#include <fmt/format.h>

#include <algorithm>

#include "facilities/area.h"
#include "facilities/facility_level.h"
#include "facilities/money.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "net/player/global_data_manater.h"
#include "net/player/map_data.h"
#include "net/requests.h"
#include "net/socket_message.h"
#include "store/ad_manager.h"
#include "tutorial/tutorial_manager.h"
#include "ui/page.h"
#include "world/camera_controller.h"
#include "world/layout/data_manager.h"
#include "world/scene_helper.h"

namespace {

std::string Added(const std::string& now, float added, const char* color) {
  if (added == 0) return now;
  return fmt::format("{}<color={}>+{}</color>", now, color, FormatNumber(added < 1000 ? "0.#" : "0,0.#", added));
}

std::string PriceText(float price) { return FormatNumber(price > 10 ? "0,0.##" : "#,0.##", price); }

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
    ShowFigures(area);
    Tabs({"serviceButton", "employeeButton"}, {"Facilities", "Staff"}, area.LacksStaff() && !ForTask() ? 1 : 0);
    Show("employeeButton", area.needDayShiftMaxSum > 0);
    Put("employeePageManagement", Named("Staff"), {area_});
    Click("closeBtn", [this] { Close(); });
    Click("levelUpButton", [this] { LevelUp(); });
    EnableWhile("levelUpButton", [this] { return CanPay(); });
    ShowWhile("OxygenDeficiency", [this] { return next_ && ShortOfOxygen(); });
    On("Msg_upgradeSuccess", [this](const Values& args) {
      if (args.at(0).As<std::string>() != area_) return;
      if (TutorialManager::IsTutorial) MsgDispatcher::GetInstance().Fire("Msg_TutorialClickUpgradeBtn");
      Later(0, [this] { Refill(); });  // once the layout has the new level
    });
    facilities_ = FacilitiesOf(area_);
    Choose(FirstToShow(), true);
  }

  void OnDestroy() override {
    SceneHelper::Instance().DisableHightLight();
    SceneHelper::Instance().SetRegionHighLight("", false);
    if (CameraController::Instance) CameraController::Instance->ResetPos();
  }

 private:
  bool ForTask() const { return Given<int>(1) > 0; }

  int FirstToShow() const {
    const auto wanted = std::ranges::find_if(facilities_, [this](const FacilityLevel& facility) {
      return ForTask() && ListOf(facility.itemId) == ListOf(Given<int>(1));
    });
    return wanted == facilities_.end() ? 0 : static_cast<int>(wanted - facilities_.begin());
  }

  void ShowFigures(const AreaEmployeeAttribute& area) {
    Show("timeCell", area.handleTime > 0);
    Text("timeEfficiencyText", std::to_string(area.handleTime) + UIText("secondText"));
    const bool parking = area_ == "parking_area";
    Show("carCell", parking);
    if (parking) {
      LiveText("carValText", [] {
        const GlobalDataManater& player = GlobalDataManater::Instance();
        return fmt::format("{}/{}", player.CurCarNum, player.ParkNum);
      });
    }
    Show("staffCell", area.customerNum > 0);
    LiveText("staffValText", [name = area_, each = area.customerNum] {
      const auto map = GlobalDataManater::Instance().GetCurMapData();
      const int staff = std::max(map->CurEmployNum(name, WorkType::daytime), map->CurEmployNum(name, WorkType::night));
      return std::to_string(staff * each);
    });
  }

  void Refill() {
    facilities_ = FacilitiesOf(area_);
    const AreaEmployeeAttribute area = AreaOf(area_);
    Text("greenBackValText", CashText(area.curEarnings) + UIText("singleDay"));
    const auto map = GlobalDataManater::Instance().GetCurMapData();
    Text("allOxygenValText", area_ == "oxygen_room" ? fmt::format("{}/{}", map->OxygenNum, map->MaxOxygenNum)
                                                    : std::to_string(area.consumeOxygen + area.goodsConsumeOxygen));
    Fill("progressBarIco", UpgradeProgress(facilities_));
    int place = 0;
    List("Goods", "GoodsAttribute", facilities_, [&](const Widgets& row, const FacilityLevel& facility) {
      const int index = place++;
      row.Picture("goodsIco", facility.icon + (index == chosen_ ? "03" : facility.Built() ? "01" : "02"));
      row.Show("selectBox", index == chosen_);
      row.Show("levelRect", facility.Built());
      row.Text("levelText", std::to_string(facility.level));
      row.Show("addImage", static_cast<bool>(NextLevel(facility)));
      row.Picture("addImage", facility.Built() ? "icon_ty_ksj" : "icon_ty_kgm");
      row.Click("", [this, index] { Choose(index, false); });
    });
    if (!facilities_.empty()) ShowChosen(facilities_[chosen_]);
    Show("upFinish", !next_);
    Show("levelUpButton", static_cast<bool>(next_));
  }

  void ShowChosen(const FacilityLevel& now) {
    next_ = NextLevel(now);
    const float profit = now.Built() ? now.profit : 0, more = next_ ? next_.profit - profit : 0;
    oxygen_ = next_ ? next_.consume - (now.Built() ? now.consume : 0) : 0;
    Text("goodsName", now.name);
    Text("summarizeText", now.describe);
    Text("levelText", fmt::format("Lv {}/{}", now.level, now.maxLevel));
    Picture("bigIco", now.icon + "01");
    Picture("profitIco", now.profitType == FacilityLevel::Oxygen ? "icon_ty_hyl"
                         : now.profitType == FacilityLevel::Time ? "icon_ty_ddsj"
                                                                 : "icon_ty_sjjm_xhqb");
    Text("greenBackVal", Added(FormatNumber(profit), more, "#089F7F"));
    Text("oxygenValText", Added(std::to_string(now.Built() ? now.consume : 0), static_cast<float>(oxygen_), "#fc4716"));
    Text("levelUpValText", PriceText(next_.upPrice));
    Picture("greenBackUpIco", next_.forDiamonds ? "icon_ty_zs" : "icon_ty_qb");
  }

  void Choose(int place, bool enter) {
    chosen_ = place;
    next_ = {};
    Refill();
    if (facilities_.empty()) return;
    // Shows the next level in the scene too.
    const auto& items = DataManager::Instance().MapDetails.MapItemDetails.at(area_);
    DataManager::Instance().GetModelUpgradeID(items[place], false, 1, false);
    if (CameraController::Instance)
      CameraController::Instance->LookModel(facilities_[place].facilitiesId, enter, nullptr);
    if (TutorialManager::IsTutorial) MsgDispatcher::GetInstance().Fire("Msg_TutorialSelectItem");
    if (ForTask() && enter) TutorialManager::ShowFinger(Named("levelUpButton"));
  }

  bool ShortOfOxygen() const { return area_ != "oxygen_room" && oxygen_ > Purse::FreeOxygen(); }
  bool CanPay() const {
    if (!next_ || ShortOfOxygen()) return false;
    return next_.upPrice <= (next_.forDiamonds ? static_cast<float>(Purse::Diamonds()) : Purse::Cash());
  }

  // The scene and this page change when the server has agreed.
  void LevelUp() {
    if (!CanPay() || Awaiting(SocketMessage::Net_upgrade)) return;
    const std::string facility = std::to_string(facilities_[chosen_].facilitiesId);
    const std::string area = std::to_string(facilities_[chosen_].facilitiesId / 100);
    const auto map = GlobalDataManater::Instance().GetCurMapData();
    if (map->IsActivityScene)  // the twin tells a first level from a higher one
      Send({SocketMessage::Net_activityUpgradeItem, facilities_[chosen_].Built() ? "2" : "1",
            std::to_string(map->ActivityID), area, facility},
           this, {});
    else
      Send({SocketMessage::Net_upgrade, area, facility}, this, {});
    if (next_.forDiamonds) AdManager::TrackGemBuy("gemFacilityItem", "GemFacilityItem_Buy_Finish");
  }

  std::string area_;
  std::vector<FacilityLevel> facilities_;
  FacilityLevel next_;  // of the chosen one; empty when that is complete
  int chosen_ = 0;
  int oxygen_ = 0;  // that the next level uses beyond the present one
};
ENGINE_COMPONENT(GoodsProperty);
