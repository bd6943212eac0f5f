#include <algorithm>
#include <stdexcept>

#include "engine/log.h"
#include "world/layout/data_manager.h"
#include "world/layout/file_system_manager.h"
#include "world/layout/layout_text.h"
#include "world/map_rules.h"
#include "world/models/facility_rows.h"
#include "world/models/model_manager.h"
#include "world/models/model_type.h"

using engine::Vec3;

namespace {

ItemDetails Waypoint(const ItemInfo& entry) {
  ItemDetails point;
  point.ModelType = entry.ModelType - map_rules::kWaypoint;
  point.ModelKeyID = entry.ModelKeyID;
  point.ModelLevel = entry.ModelLevel;
  point.StartPosition = layout_text::ToPositions(entry.StartPosition);
  for (Vec3& position : point.StartPosition) position -= ModelManager::GetMapShiftPos();
  point.StartRotation = layout_text::ToRotation(entry.StartRotation);
  point.StartScale = layout_text::ToVector(entry.StartScale);
  point.RegionName = entry.RegionName;
  point.ZoneAndFloor = DataManager::GetPointZoneAndFloor(point.StartPosition.front());
  return point;
}

ItemDetails Facility(const ItemInfo& entry, const std::string& region) {
  ItemDetails item;
  item.ModelType = entry.ModelType;
  item.ItemID = entry.ModelLevel ? entry.ItemID : LevelRow(entry.ModelKeyID, 1).Int("item_id");
  item.ModelKeyID = entry.ModelKeyID;
  item.ModelLevel = entry.ModelLevel;
  item.FunctionType = Row("Model", entry.ModelType).Int("type");
  item.StartPosition = {layout_text::ToVector(entry.StartPosition)};
  item.StartRotation = layout_text::ToRotation(entry.StartRotation);
  item.StartScale = layout_text::ToVector(entry.StartScale);
  item.RegionName = region;
  return item;
}

}  // namespace

MapDetails& DataManager::LoadMapItemData(const std::string& mapName, bool isExportExcel) {
  engine::LogInfo("打开的文件路径：{}", mapName);
  MapDetails = {};
  std::optional<MapInfo> layout = FileSystemManager::GetInstance().GetMapData(mapName);
  if (!layout) throw std::runtime_error("there is no layout text " + mapName);
  BuildLayout(*std::move(layout), isExportExcel ? LayoutUse::Export : LayoutUse::Play);
  ModelManager::Instance->LoadingMapFinish(mapName);
  return MapDetails;
}

void DataManager::BuildLayout(MapInfo layout, LayoutUse use) {
  MapDetails = {};
  mapInfo = std::move(layout);
  for (RegionSaveInfo& region : mapInfo.SaveRegionInfo) BuildRegion(region, use);
}

void DataManager::BuildRegion(RegionSaveInfo& region, LayoutUse use) {
  const std::string& name = region.RegionName;
  if (MapDetails.MovePointDetails.contains(name)) throw std::runtime_error("two regions are called " + name);
  (region.Look ? MapDetails.LockRegionInfo : MapDetails.UnlockRegionInfo)
      .push_back(std::make_shared<RegionInfo>(RegionInfo{.RegionName = name,
                                                         .RegionLevel = region.RegionLevel,
                                                         .Look = region.Look,
                                                         .BeFullOf = region.BeFullOf,
                                                         .ShowLevel = region.ShowLevel}));
  ModelManager& scene = *ModelManager::Instance;
  if (use == LayoutUse::Play) scene.CreatRegion(region, region.Look);

  auto& points = MapDetails.MovePointDetails[name];
  for (const ItemInfo& entry : region.MovePointData) {
    if (!entry.RelationID.empty()) continue;  // comes with its table
    points.push_back(std::make_shared<ItemDetails>(Waypoint(entry)));
    if (use == LayoutUse::Edit) scene.CreatItem(entry, true, name, false, true);
  }
  std::vector<Item> items;
  for (const ItemInfo& entry : region.MapItemData) {
    if (!entry.RelationID.empty()) continue;
    items.push_back(std::make_shared<ItemDetails>(Facility(entry, name)));
    if (entry.ModelLevel != 0) scene.CreatItem(entry, true, name, region.Look, true);
  }
  MapDetails.MapItemDetails[name] = std::move(SortMapItem(items));
}

std::vector<DataManager::Item>& DataManager::SortMapItem(std::vector<Item>& mapItem) {
  struct Ranked {
    int rank;
    Item item;
  };
  std::vector<Ranked> ranked;
  for (const Item& item : mapItem)
    ranked.push_back({Row("SceneAreaFacilityLevel", item->ItemID).Int("icon_sort"), item});
  const auto before = [](const Ranked& a, const Ranked& b) { return a.rank > b.rank; };
  if (ranked.size() == 3) {
    // Equal ones may change places here; the server has known them in this order ever since.
    for (const auto& [left, right] : {std::pair(0, 1), std::pair(0, 2), std::pair(1, 2)})
      if (before(ranked[right], ranked[left])) std::swap(ranked[left], ranked[right]);
  } else {
    std::ranges::stable_sort(ranked, before);
  }
  for (size_t i = 0; i < ranked.size(); ++i) mapItem[i] = ranked[i].item;
  return mapItem;
}

int DataManager::CompareItemDetailsByModelType(const ItemDetails& a, const ItemDetails&) {
  if (a.FunctionType == static_cast<int>(ModelType::Ornament)) return 1;
  return a.FunctionType == static_cast<int>(ModelType::Table) ? -1 : 0;
}

std::vector<int> DataManager::GetPointZoneAndFloor(Vec3 position) {
  return {position.x > 100 ? 2 : 1, position.y > 4 ? 2 : 1};
}
