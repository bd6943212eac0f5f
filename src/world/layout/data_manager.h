#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "frame/singleton.h"
#include "world/layout/item_info.h"
#include "world/layout/map_details.h"
#include "world/layout/map_info.h"
#include "world/points/npc_point_type.h"

// Keeps the world's shared assets and the layout of the current map, and changes that layout as the player builds.
class DataManager : public Singleton<DataManager> {
 public:
  static constexpr int kItemWaypoint = 2001;  // ModelKeyID of all waypoints that items bring along

  ::MapDetails MapDetails;  // empty until a layout is loaded
  MapInfo mapInfo;          // the layout text it was made from; items that belong to a table are read from here

  // Templates, materials and layout texts by name; what could not be loaded is missing.
  std::map<std::string, engine::Asset<engine::AnyAsset>> ConfigurationPrefabs;
  template <class T>
  engine::Asset<T> Configuration(const std::string& name) const {
    const auto found = ConfigurationPrefabs.find(name);
    return found == ConfigurationPrefabs.end() ? nullptr : found->second.template As<T>();
  }
  int NowLoadCount = 0;  // of those assets
  int AllLoadCount = 0;
  void InitConfiguration();  // once a run

  // Reads a layout text and has ModelManager build the map. Throws when the text is missing or makes no sense.
  ::MapDetails& LoadMapItemData(const std::string& mapName);
  static ::MapDetails Records(const MapInfo& layout);  // what such a text tells, without a scene; throws

  static std::string GetModelName(const std::string& key);

  using Item = std::shared_ptr<ItemDetails>;
  // Level row of the item's facility `addLevel` levels up, empty when there is none. With `upgrade` the item becomes
  // that level, in the scene and in the layout, where a new record takes its place; else it is only shown. `init`:
  // without effects.
  std::string GetModelUpgradeID(const Item& item, bool upgrade, int addLevel, bool init);
  void ModelUpgrade(const Item& itemDetails, const std::string& itemID, bool upgrade, bool init, int addLevel);
  // Raises the region's items to the levels that the player has reached.
  void CheckRegionDateByServer(const std::string& regionName);
  bool UnlockRegion(const std::string& regionName);  // true when it was locked until now and is finished

  // Waypoints and companions that placed items bring along.
  void CreatPoint(const ItemInfo& itemInfo, NPCPointType pointType, int count, engine::Vec3 shiftPos,
                  engine::Vec3 shiftRot);
  void GetRelationItem(const ItemInfo& itemInfo, bool addMovePoint, bool isLock, bool init);
  void AddPoint(const ItemDetails& point);  // unless the region has one at that spot

  // By column "icon_sort" of their levels, highest first. Saved ids depend on this order.
  static std::vector<Item>& SortMapItem(std::vector<Item>& mapItem);

 private:
  static void Build(const RegionSaveInfo& region);
};
