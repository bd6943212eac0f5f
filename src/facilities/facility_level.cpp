/*
 * Turns rows of the level table into FacilityLevel values, with texts in the player's language and
 * prices after cards. FacilitiesOf reads what stands in an area, NextLevel the row above a given
 * one, and UpgradeProgress sums up a whole list.
 */
#include "facilities/facility_level.h"

#include "frame/tables/localization_manager.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "rules/building_cost.h"
#include "rules/staff_places.h"
#include "world/layout/data_manager.h"
#include "world/models/facility_rows.h"

namespace {

FacilityLevel Read(const Row& row, int facilitiesId) {
  FacilityLevel level;
  // The empty level has itemId 0 and so tests as false; NextLevel reports the end of a list this
  // way.
  if (!row) return level;
  const Row model("Model", row.Int("model_id"));
  const std::string& language = LocalizationManager::Instance().LanguageName();
  const Row words = Row::With("Launguage", {{"name", model.Text("name")}});
  level.facilitiesId = facilitiesId;
  level.itemId = row.Int("item_id");
  level.level = row.Int("lv");
  level.maxLevel = row.Int("lv_max");
  level.forDiamonds = CostsDiamonds(row);
  // Dividing undoes the numbering of FacilitiesOf: 1203 / 100 gives area 12, whose cards apply.
  level.upPrice = UpgradePrice(row, [area = std::to_string(facilitiesId / 100)](float price, CardEffect kind) {
    return Player().Cards->GetCardValue(area, price, {kind});
  });
  level.consume = row.Int("consume");
  level.profitType = row.Int("profit_type");
  level.profit = row.Float("profit");
  level.needsStaff = IsStaffedTable(row);
  level.icon = model.Text("icon");
  level.name = words.Text(language);
  level.describe = words.Text("desc_" + language);
  return level;
}

}  // namespace

std::vector<FacilityLevel> FacilitiesOf(const std::string& area) {
  std::vector<FacilityLevel> facilities;
  const auto& regions = DataManager::Instance().MapDetails.MapItemDetails;
  const auto items = regions.find(area);
  if (items == regions.end()) return facilities;
  const std::string& map = Player().m_mapId;
  const int id = Row::With("SceneArea", {{"area_id", area}, {"scene_id", map}}).Int("id");
  for (const auto& item : items->second) {
    // The size before adding is the item's place, so the third item in area 12 gets 1202. Places
    // must stay below 100 to keep the area readable.
    FacilityLevel level =
        Read(Row("SceneAreaFacilityLevel", item->ItemID), id * 100 + static_cast<int>(facilities.size()));
    // The layout's level replaces the row's, so an unbuilt item has 0 beside first-level values.
    level.level = item->ModelLevel;
    facilities.push_back(std::move(level));
  }
  return facilities;
}

FacilityLevel NextLevel(const FacilityLevel& facility) {
  const int list = Row("SceneAreaFacilityLevel", facility.itemId).Int("list_id");
  return Read(LevelRow(list, facility.level + 1), facility.facilitiesId);
}

// Levels 3 of 5 and 1 of 5 give 4 / 10 = 0.4. Facilities sold for diamonds don't count, and a list
// without others yields 0.
float UpgradeProgress(const std::vector<FacilityLevel>& facilities) {
  int reached = 0, all = 0;
  for (const FacilityLevel& facility : facilities) {
    if (facility.forDiamonds) continue;
    reached += facility.level;
    all += facility.maxLevel;
  }
  return all > 0 ? static_cast<float>(reached) / static_cast<float>(all) : 0;
}
