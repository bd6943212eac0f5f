/*
 * Decides whether the next level of a facility can be bought, and buys it. The checks compare
 * price and oxygen with what Purse reports at that moment. Buy then takes one of two ways: the
 * film page when cash is short, or a request to the server.
 */
#include "facilities/upgrade.h"

#include "facilities/money.h"
#include "frame/first_time.h"
#include "frame/reports.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/page.h"
#include "ui/platform/ad_manager.h"

namespace {

// The last two digits number the facility within its area: 1203 belongs to area 12.
int AreaId(const FacilityLevel& facility) { return facility.facilitiesId / 100; }

// Such facilities can be raised without any oxygen left, but no film helps to pay for them.
bool MakesOxygen(const FacilityLevel& facility) {
  return Row("SceneArea", AreaId(facility)).Text("area_id") == "oxygen_room";
}

// How far new players get.
void ReportFirstTask(const FacilityLevel& facility) {
  // The item is compared first, so FirstTime is asked only about the facility of that task.
  if (facility.itemId == Row("TaskData", "1").Int("associat_id") && FirstTime("FirstTaskUpgrade"))
    TrackEvent("ftue_40_cameraUpgrade");
}

}  // namespace

bool Upgrade::LacksOxygen() const { return next && Oxygen() > Purse::FreeOxygen() && !MakesOxygen(now); }

bool Upgrade::LacksCash() const { return !next.forDiamonds && next.upPrice > Purse::Cash(); }

bool Upgrade::Possible() const {
  if (!next || LacksOxygen()) return false;
  if (next.forDiamonds) return next.upPrice <= static_cast<float>(Purse::Diamonds());
  // Too little cash still counts as possible while a film is left today, except for facilities
  // that make oxygen.
  return !LacksCash() || (Purse::CashHelp() > 0 && !MakesOxygen(now));
}

void Upgrade::Buy(Ref<Component> owner) const {
  const auto map = Player().GetCurMapData();
  if (LacksCash()) {
    // The first value is the case the server is told: 3 for a higher level in an activity scene, 2
    // otherwise. Purchases for diamonds don't come here, as LacksCash is false for them.
    Page::Open("priceSpreadPage", {map->IsActivityScene && now.Built() ? 3 : 2, AreaId(now), now.facilitiesId});
    return;
  }
  ReportFirstTask(now);
  const std::string area = std::to_string(AreaId(now)), facility = std::to_string(now.facilitiesId);
  if (map->IsActivityScene)  // the twin tells a first level from a higher one
    Send({SocketMessage::Net_activityUpgradeItem, now.Built() ? "2" : "1", std::to_string(map->ActivityID), area,
          facility},
         owner);
  else
    Send({SocketMessage::Net_upgrade, area, facility}, owner);
  if (next.forDiamonds) AdManager::TrackGemBuy("gemFacilityItem", "GemFacilityItem_Buy_Finish");
}
