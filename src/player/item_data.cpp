#include "player/item_data.h"

#include "engine/log.h"
#include "frame/tables/excel_data_helper.h"
#include "net/json_text.h"

ItemData::ItemData(const engine::Json& data) : ItemData(JsonText::Text(data.at("i")), JsonText::Int(data.at("l"))) {}

ItemData::ItemData(std::string id, int level) : Id(std::move(id)), ItemId("0"), Level(level) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const std::string any_level = tables.GetValue("SceneAreaFacility", Id, "itemId");
  const std::string family = tables.GetValue("SceneAreaFacilityLevel", any_level, "list_id");
  if (const RowData* row = tables.GetRow("SceneAreaFacilityLevel", {"list_id", family, "lv", std::to_string(Level)}))
    ItemId = row->id;
  else
    engine::LogInfo("could not found row at SceneAreaFacilityLevel: FacilityId:{} level:{}", Id, Level);
}
