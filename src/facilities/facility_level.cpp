#include "facilities/facility_level.h"

#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "net/global_data_manater.h"
#include "world/layout/data_manager.h"
#include "world/models/facility_rows.h"

namespace {

constexpr int kUpgradePrice = 2;  // kind of card effect

FacilityLevel Read(const RowData* row, int facilitiesId) {
  FacilityLevel level;
  if (!row) return level;
  const auto number = [row](const char* column) { return FacilityRows::Number(row, column); };
  const RowData* model = FacilityRows::Instance().Model(number("model_id"));
  const std::string& language = LocalizationManager::Instance().LanguageName();
  const RowData* words = ExcelDataHelper::Instance().GetRow("Launguage", "name", FacilityRows::Cell(model, "name"));
  level.facilitiesId = facilitiesId;
  level.itemId = number("item_id");
  level.level = number("lv");
  level.maxLevel = number("lv_max");
  level.forDiamonds = number("price_type") == 2;
  level.upPrice = ToFloat(FacilityRows::Cell(row, "price"));
  if (!level.forDiamonds)
    level.upPrice =
        GlobalDataManater::Instance().GetCardValue(std::to_string(facilitiesId / 100), level.upPrice, {kUpgradePrice});
  level.consume = number("consume");
  level.profitType = number("profit_type");
  level.profit = ToFloat(FacilityRows::Cell(row, "profit"));
  level.needsStaff = number("table_dec") == 1;
  level.icon = FacilityRows::Cell(model, "icon");
  level.name = FacilityRows::Cell(words, language.c_str());
  level.describe = FacilityRows::Cell(words, ("desc_" + language).c_str());
  return level;
}

}  // namespace

std::vector<FacilityLevel> FacilitiesOf(const std::string& area) {
  std::vector<FacilityLevel> facilities;
  const auto& regions = DataManager::Instance().MapDetails.MapItemDetails;
  const auto items = regions.find(area);
  if (items == regions.end()) return facilities;
  const std::string& map = GlobalDataManater::Instance().CurMapId();
  const int id = ToInt(
      FacilityRows::Cell(ExcelDataHelper::Instance().GetRow("SceneArea", {"area_id", area, "scene_id", map}), "id"));
  for (const auto& item : items->second) {
    FacilityLevel level =
        Read(FacilityRows::Instance().Level(item->ItemID), id * 100 + static_cast<int>(facilities.size()));
    level.level = item->ModelLevel;
    facilities.push_back(std::move(level));
  }
  return facilities;
}

FacilityLevel NextLevel(const FacilityLevel& facility) {
  FacilityRows& rows = FacilityRows::Instance();
  const int list = FacilityRows::Number(rows.Level(facility.itemId), "list_id");
  return Read(rows.Level(list, facility.level + 1), facility.facilitiesId);
}

float UpgradeProgress(const std::vector<FacilityLevel>& facilities) {
  int reached = 0, all = 0;
  for (const FacilityLevel& facility : facilities) {
    if (facility.forDiamonds) continue;
    reached += facility.level;
    all += facility.maxLevel;
  }
  return all > 0 ? static_cast<float>(reached) / static_cast<float>(all) : 0;
}
