/*
 * Turns a layout text into records and then into a scene. LoadMapItemData gets the parsed text,
 * keeps it in mapInfo, lets Records make the lists, and after that has Build place the regions and
 * items, so a broken text throws before anything is placed. Records and Build both pass over
 * entries with a RelationID, because GetRelationItem adds those from mapInfo together with their
 * table.
 */
#include <algorithm>
#include <stdexcept>

#include "engine/log.h"
#include "frame/assets/asset_bundle_loader.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "world/layout/data_manager.h"
#include "world/layout/file_system_manager.h"
#include "world/layout/layout_text.h"
#include "world/map_rules.h"
#include "world/models/facility_rows.h"
#include "world/models/model_manager.h"
#include "world/models/model_type.h"

using engine::Vec3;
using Pellmora::Asset::AssetBundleLoader;
using Pellmora::Asset::AssetManager;

namespace {

ItemDetails Waypoint(const ItemInfo& entry) {
  ItemDetails point;
  // The text adds 900000 to the kind, so 900004 becomes 4.
  point.ModelType = entry.ModelType - map_rules::kWaypoint;
  point.ModelKeyID = entry.ModelKeyID;
  point.ModelLevel = entry.ModelLevel;
  point.StartPosition = layout_text::ToPositions(entry.StartPosition);
  // Waypoints are stored without the map's shift. Facilities keep the numbers of the text, since
  // ModelUpgrade writes them back as text.
  for (Vec3& position : point.StartPosition) position -= ModelManager::GetMapShiftPos();
  point.StartRotation = layout_text::ToRotation(entry.StartRotation);
  point.StartScale = layout_text::ToVector(entry.StartScale);
  point.RegionName = entry.RegionName;
  return point;
}

ItemDetails Facility(const ItemInfo& entry, const std::string& region) {
  ItemDetails item;
  item.ModelType = entry.ModelType;
  // An item that is not built yet borrows the id of its level 1 row, which gives SortMapItem an
  // "icon_sort" to read. Its ModelLevel stays 0.
  item.ItemID = entry.ModelLevel ? entry.ItemID : LevelRow(entry.ModelKeyID, 1).Int("item_id");
  item.ModelKeyID = entry.ModelKeyID;
  item.ModelLevel = entry.ModelLevel;
  item.FunctionType = Row("Model", entry.ModelType).Int("type");
  item.StartPosition = {layout_text::ToVector(entry.StartPosition)};
  item.StartRotation = layout_text::ToRotation(entry.StartRotation);
  item.StartScale = layout_text::ToVector(entry.StartScale);
  // Taken from the region that lists the item, not from the entry, so that it matches the key of
  // MapItemDetails under which ModelUpgrade looks for it.
  item.RegionName = region;
  return item;
}

}  // namespace

MapDetails& DataManager::LoadMapItemData(const std::string& mapName) {
  engine::LogInfo("打开的文件路径：{}", mapName);
  // Emptied first, so a load that throws leaves no layout of the previous map behind.
  MapDetails = {};
  try {
    std::optional<MapInfo> layout = FileSystemManager::GetInstance().GetMapData(mapName);
    if (!layout) throw std::runtime_error("there is no layout text " + mapName);
    mapInfo = *std::move(layout);
    MapDetails = Records(mapInfo);
  } catch (const std::exception&) {
    const std::string path = GameConfigs::GetJsonPath(mapName);
    // When Drop returns false there is nothing left to try and the error goes on to the caller.
    // Otherwise the text is loaded again, replaces the entry that GetMapData reads, and the whole
    // reading starts over.
    if (!AssetBundleLoader::Drop(path)) throw;
    ConfigurationPrefabs[mapName] = AssetManager::Instance().LoadBundle<engine::TextAsset>(path);
    return LoadMapItemData(mapName);
  }
  // Stands outside the try block, so an error while placing things is not taken for a bad text and
  // does not start a reload.
  for (const RegionSaveInfo& region : mapInfo.SaveRegionInfo) Build(region);
  ModelManager::Instance->LoadingMapFinish(mapName);
  return MapDetails;
}

MapDetails DataManager::Records(const MapInfo& layout) {
  ::MapDetails details;
  for (const RegionSaveInfo& region : layout.SaveRegionInfo) {
    const std::string& name = region.RegionName;
    // MovePointDetails works as the list of names seen so far, because each region gets an entry
    // below even when it has no waypoints. AddPoint needs that entry too.
    if (details.MovePointDetails.contains(name)) throw std::runtime_error("two regions are called " + name);
    (region.Look ? details.LockRegionInfo : details.UnlockRegionInfo)
        .push_back(std::make_shared<RegionInfo>(RegionInfo{.RegionName = name,
                                                           .RegionLevel = region.RegionLevel,
                                                           .Look = region.Look,
                                                           .BeFullOf = region.BeFullOf,
                                                           .ShowLevel = region.ShowLevel}));
    // What belongs to a table comes with it.
    auto& points = details.MovePointDetails[name];
    for (const ItemInfo& entry : region.MovePointData)
      if (entry.RelationID.empty()) points.push_back(std::make_shared<ItemDetails>(Waypoint(entry)));
    auto& items = details.MapItemDetails[name];
    for (const ItemInfo& entry : region.MapItemData)
      if (entry.RelationID.empty()) items.push_back(std::make_shared<ItemDetails>(Facility(entry, name)));
    // Sorted once the list is complete. From here on an item's index is the one that saved ids
    // mean.
    SortMapItem(items);
  }
  return details;
}

void DataManager::Build(const RegionSaveInfo& region) {
  ModelManager& scene = *ModelManager::Instance;
  scene.CreatRegion(region, region.Look);
  // Goes through the text in its own order, not the sorted one. Items at level 0 have a record but
  // get no object here.
  for (const ItemInfo& entry : region.MapItemData)
    if (entry.RelationID.empty() && entry.ModelLevel != 0)
      scene.CreatItem(entry, true, region.RegionName, region.Look, true);
}

// Sorts the given list in place and returns that same list. The sort key is looked up by ItemID,
// so the ids must be filled in before.
std::vector<DataManager::Item>& DataManager::SortMapItem(std::vector<Item>& mapItem) {
  map_rules::SortFacilities(
      mapItem, [](const Item& item) { return Row("SceneAreaFacilityLevel", item->ItemID).Int("icon_sort"); });
  return mapItem;
}
