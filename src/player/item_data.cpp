/*
 * Finds the table row that describes a facility at a given level, starting from its id.
 */
#include "player/item_data.h"

#include "engine/log.h"
#include "frame/tables/row.h"
#include "net/json_text.h"

ItemData::ItemData(const engine::Json& data) : ItemData(JsonText::Text(data.at("i")), JsonText::Int(data.at("l"))) {}

ItemData::ItemData(std::string id, int level) : Id(std::move(id)), ItemId("0"), Level(level) {
  // The facility's row leads to one level row, whose list_id together with lv picks the wanted
  // one.
  const std::string any_level = Row("SceneAreaFacility", Id).Text("itemId");
  const std::string family = Row("SceneAreaFacilityLevel", any_level).Text("list_id");
  if (const Row row = Row::With("SceneAreaFacilityLevel", {{"list_id", family}, {"lv", std::to_string(Level)}}))
    ItemId = row.Id();
  else
    engine::LogInfo("could not found row at SceneAreaFacilityLevel: FacilityId:{} level:{}", Id, Level);
}
