/*
 * Reads from the game's tables what the designer can put on the current map, and what things are
 * called. ReadGeneralFloder gives the folder names, and ReadFiles takes one of them back and lists
 * its content; Find goes through both to search by name. All depends on the map set in Player(),
 * so results hold only for that map.
 */
#include "devtools/editor/read_resources.h"

#include <algorithm>
#include <cctype>

#include "frame/tables/cs_extensions.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/models/facility_rows.h"
#include "world/models/model_type.h"

namespace {

// ReadFiles tests for these before it looks for an area, so no area may have such an id.
constexpr const char *kSeats = "EditorSeats", *kWaypoints = "EditorWaypoints";

ReadResources::Model ModelOf(const Row& level) {
  const Row model("Model", level.Int("model_id"));
  return {.item = level.Int("item_id"),
          .name = ReadResources::Words(model.Text("name")),
          .icon = model.Text("icon") + "01"};
}

// Facilities are put down at their last level: as large as they will be one day.
std::vector<ReadResources::Model> FacilitiesOf(const Row& area) {
  std::vector<ReadResources::Model> models;
  // Numbers run from id * 100 + 1 without gaps: area 12 has 1201, 1202 and so on, and the first
  // one without a level 1 ends the list. A facility whose lv_max is 0 is shown at level 1.
  for (int list = area.Int("id") * 100 + 1; const Row first = LevelRow(list, 1); ++list)
    models.push_back(ModelOf(LevelRow(list, std::max(first.Int("lv_max"), 1))));
  return models;
}

std::string LowerCase(std::string text) {
  // Only ASCII changes; bytes from 128 on belong to longer UTF-8 characters and stay. The unsigned
  // type matters, as tolower is undefined for negative values.
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return c < 128 ? std::tolower(c) : c; });
  return text;
}

}  // namespace

std::vector<std::string> ReadResources::ReadGeneralFloder() {
  std::vector<std::string> floders;
  // Leaves out areas without a first facility, by the same numbering as FacilitiesOf.
  for (const Row& area : Rows("SceneArea", "scene_id", Player().m_mapId))
    if (LevelRow(area.Int("id") * 100 + 1, 1)) floders.push_back(area.Text("area_id"));
  floders.insert(floders.end(), {kSeats, kWaypoints});
  return floders;
}

std::vector<ReadResources::Model> ReadResources::ReadFiles(const std::string& floder) {
  std::vector<Model> models;
  if (floder == kWaypoints) {
    for (const EnumName& kind : EnumNames<NPCPointType>())
      if (kind.value > 0 && kind.value < static_cast<int>(NPCPointType::VisitBornPoint))
        models.push_back({.kind = static_cast<NPCPointType>(kind.value), .name = Words(std::string(kind.name))});
  } else if (floder == kSeats) {
    // One entry for each row that uses a chair model, so a model with several rows appears several
    // times.
    for (const Row& model : Rows("Model", "type", static_cast<int>(ModelType::Chair)))
      for (const Row& level : Rows("SceneAreaFacilityLevel", "model_id", model.Id())) models.push_back(ModelOf(level));
  } else {
    const std::string& map = Player().m_mapId;
    // Looks for map and area together, so that an equal area id on another map isn't taken.
    models = FacilitiesOf(Row::With("SceneArea", {{"scene_id", map}, {"area_id", floder}}));
  }
  return models;
}

std::vector<ReadResources::Model> ReadResources::Find(const std::string& text) {
  // A row's number wins and ends the search; names are compared only when there is no such row. An
  // empty text is part of every name and finds everything.
  if (const Row level("SceneAreaFacilityLevel", text); level) return {ModelOf(level)};
  std::vector<Model> found;
  for (const std::string& floder : ReadGeneralFloder())
    for (const Model& model : ReadFiles(floder))
      if (LowerCase(model.name).find(LowerCase(text)) != std::string::npos) found.push_back(model);
  return found;
}

// Tries the language table, then the texts of the interface, and at last returns the key itself,
// so a missing translation shows up as its key.
std::string ReadResources::Words(const std::string& key) {
  if (const std::string words = LocalizationManager::Instance().GetExcelValue("Launguage", "name", key); !words.empty())
    return words;
  const std::string words = UIText(key);
  return words.empty() ? key : words;
}

std::string ReadResources::NameOf(const LayoutDraft::Thing& thing) {
  if (thing.waypoint) return Words(CSExtensions::EnumToString(thing.Kind()));
  const std::string name = Words(Row("Model", thing.entry.ModelType).Text("name"));
  // As Words falls back to the key, this is empty only when the model has no name at all; then its
  // number is shown.
  return name.empty() ? std::to_string(thing.entry.ModelType) : name;
}
