/*
 * Offers to build an area, and once building has begun, counts down and offers to shorten the
 * wait. Both halves are filled on opening, and Begun() decides which of them is seen, so the page
 * turns from offer to countdown without being opened again. Buttons only send requests; the page
 * follows the player's data and closes when the server's message says that this area is finished.
 */
#include <fmt/format.h>

#include "facilities/area.h"
#include "facilities/building_time.h"
#include "facilities/money.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/building_cost.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/offers.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "ui/platform/ad_manager.h"

namespace {

// 90 seconds become 1.5 minutes, while exactly 60 are still given in seconds.
std::string DurationText(float seconds) {
  if (seconds > 60) return FormatNumber("#,0.##", seconds / 60) + UIText("minText");
  return FormatNumber("#,0.##", seconds) + UIText("allSecondText");
}

}  // namespace

// One area that isn't finished: what building it costs and brings, or how long it still takes. Given: the area.
class BuildingAreaPage final : public Page {
 public:
  void OnStart() override {
    const AreaEmployeeAttribute area = AreaOf(Given<std::string>(0));
    name_ = area.areaName;
    id_ = std::to_string(area.id);
    // Set before the two Offer calls, since the first prints it at once and the second measures
    // progress against it.
    all_seconds_ = static_cast<float>(area.buildTotalTime);
    Text("Title", area.areaNameText);
    Text("describeTx", area.areaDescribe);
    Picture("goodsIco", area.areaBuildIco);
    Show("unlockFunctionParent", !area.areaFunctionIco.empty());
    if (!area.areaFunctionIco.empty()) {
      Picture("functionIco", area.areaFunctionIco);
      Text("areaFunctionTx", area.functionDescribe);
    }
    Click("closeBtn", [this] { Close(); });
    ShowWhile("buildingDemandParent", [this] { return !Begun(); });
    ShowWhile("buildingParter", [this] { return Begun(); });
    OfferBuilding(area);
    OfferSpeed();
    On("Msg_unlockRegionSuccess", [this](const Values& args) {
      // The second value is the time still to go: above 0 building has only begun, and the page
      // stays for the countdown.
      if (args.at(0).As<std::string>() == name_ && args.at(1).As<double>() <= 0) Close();
    });
  }

 private:
  // True from the start of building on, and for a finished area as well.
  bool Begun() const { return Player().GetRegion(name_) != nullptr; }

  void OfferBuilding(const AreaEmployeeAttribute& area) {
    const int oxygen = area.oxygen;
    const float price = area.buildPrice;
    Text("demandOxyText", std::to_string(oxygen));
    if (oxygen > Purse::FreeOxygen()) Tint("demandOxyText", {0.77f, 0.17f, 0.09f, 1});
    Text("demandTimeText", DurationText(all_seconds_));
    Text("buildCostTx", FormatNumber("0,0.##", price));
    // Price and oxygen need are kept as they were on opening, while cash and free oxygen are read
    // anew. Having exactly enough is sufficient.
    EnableWhile("buildButton", [price, oxygen] { return price <= Purse::Cash() && oxygen <= Purse::FreeOxygen(); });
    ShowWhile("OxygenDeficiency", [oxygen] { return oxygen > Purse::FreeOxygen(); });
    Click("buildButton", [this] {
      // A second click while the answer is pending sends nothing, so the area isn't asked for
      // twice.
      if (!Awaiting(SocketMessage::Net_unlockRegion)) Send({SocketMessage::Net_unlockRegion, id_}, this);
    });
  }

  void OfferSpeed() {
    const float film = static_cast<float>(Cost(cost::kFilmBuilds));
    Text("adDeductTimeTx", "-" + FormatNumber("#,0.##", film / 60) + UIText("minText"));
    LiveText("buildingCountTime", [this] { return "(" + ClockText(Left()) + ")"; });
    // Of 3600 seconds with 900 left, the bar is filled to 0.75.
    LiveFill("progressIco", [this] { return (all_seconds_ - static_cast<float>(Left())) / all_seconds_; });
    // Passed as a function, so that the price follows the time left.
    const auto price = [this] { return DiamondsToFinish(Left()); };
    PriceButton(*this, "diamondButton", Money::Diamonds, price, [this] {
      // Diamonds ("0") and film ("1") share one message, so neither can be sent while the other
      // awaits its answer.
      if (Awaiting(SocketMessage::Net_QuickBuild)) return;
      Send({SocketMessage::Net_QuickBuild, "0", id_}, this);
      AdManager::TrackGemBuy("gemBuildComplete", "GemBuildComplete_Buy_Finish");
    });
    FilmButton(*this, "adButton", AdEventId::Quick_build, [this] {
      if (!Awaiting(SocketMessage::Net_QuickBuild)) Send({SocketMessage::Net_QuickBuild, "1", id_}, this);
    });
  }

  int Left() const { return BuildingSecondsLeft(name_); }

  std::string name_, id_;
  float all_seconds_ = 0;
};
ENGINE_COMPONENT(BuildingAreaPage);
