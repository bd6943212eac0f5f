/*
 * Converts layout records to and from JSON. Each record type has one Keys overload that names its
 * fields, and Read and Write pass it a function that fills or stores a field, so both directions
 * share the same keys. Lists inside a record go through the conversions of their elements at the
 * end. A new field needs a line in Keys and nothing more here.
 */
#include "world/layout/map_info.h"

#include "engine/json.h"

using engine::Json;

namespace {

// The keys of each record, in the order in which they are written.
template <class Item, class Do>
void Keys(Item& item, Do&& key, const ItemInfo&) {
  key("ModelType", item.ModelType);
  key("ItemID", item.ItemID);
  key("ModelKeyID", item.ModelKeyID);
  key("ModelLevel", item.ModelLevel);
  key("StartPosition", item.StartPosition);
  key("StartRotation", item.StartRotation);
  key("StartScale", item.StartScale);
  key("RelationID", item.RelationID);
  key("RegionName", item.RegionName);
}

template <class Cell, class Do>
void Keys(Cell& cell, Do&& key, const AreaMeshData&) {
  key("x", cell.x);
  key("y", cell.y);
  key("z", cell.z);
  key("name", cell.name);
}

template <class Region, class Do>
void Keys(Region& region, Do&& key, const RegionSaveInfo&) {
  key("RegionName", region.RegionName);
  key("RegionLevel", region.RegionLevel);
  key("AreaMeshData", region.AreaMeshData);
  key("MapItemData", region.MapItemData);
  key("MovePointData", region.MovePointData);
  key("NpcPointData", region.NpcPointData);
  // True puts the region among the locked ones in DataManager::Records.
  key("Look", region.Look);
  key("BeFullOf", region.BeFullOf);
  key("ShowLevel", region.ShowLevel);
}

template <class Map, class Do>
void Keys(Map& map, Do&& key, const MapInfo&) {
  key("SaveRegionInfo", map.SaveRegionInfo);
  key("MapMeshLength", map.MapMeshLength);
  key("MapMeshWidth", map.MapMeshWidth);
}

// What is missing or null keeps its default.
template <class T>
void Read(const Json& json, T& record) {
  const auto read = [&json](const char* name, auto& field) {
    const auto found = json.find(name);
    // A null for RelationID thus leaves the text empty. A value of the wrong type is not skipped
    // but throws.
    if (found != json.end() && !found->is_null()) found->get_to(field);
  };
  // The record is passed twice: first as the object to visit, const or not, then to pick the
  // overload by its type.
  Keys(record, read, record);
}

template <class T>
void Write(Json& json, const T& record) {
  Keys(
      record, [&json](const char* name, const auto& field) { json[name] = field; }, record);
}

}  // namespace

void from_json(const Json& json, ItemInfo& item) { Read(json, item); }
void to_json(Json& json, const ItemInfo& item) {
  Write(json, item);
  // Replaces the empty text just written, and the key keeps its place in the order. Read turns the
  // null back into an empty text.
  if (item.RelationID.empty()) json["RelationID"] = nullptr;
}
void from_json(const Json& json, AreaMeshData& cell) { Read(json, cell); }
void to_json(Json& json, const AreaMeshData& cell) { Write(json, cell); }
void from_json(const Json& json, RegionSaveInfo& region) { Read(json, region); }
void to_json(Json& json, const RegionSaveInfo& region) { Write(json, region); }
void from_json(const Json& json, MapInfo& map) { Read(json, map); }
void to_json(Json& json, const MapInfo& map) { Write(json, map); }
