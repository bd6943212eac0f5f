/*
 * Loads the shared assets and changes the current layout as the player builds. UnlockRegion moves
 * a finished region from the locked to the unlocked list and calls CheckRegionDateByServer, which
 * compares saved levels with the layout and sends each item that lags behind through
 * GetModelUpgradeID to ModelUpgrade. That last step changes the scene first and the layout second.
 * A raised item gets a new record in the same slot, because saved ids count on the order of the
 * list. The layout must be loaded before any of the region methods can find something to do.
 */
#include "world/layout/data_manager.h"

#include <algorithm>

#include "engine/drawing/material.h"
#include "engine/log.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/tables/extension_string.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "world/layout/layout_text.h"
#include "world/models/facility_rows.h"
#include "world/models/model_manager.h"
#include "world/models/model_type.h"

using engine::AnyAsset;
using engine::Material;
using engine::Template;
using engine::TextAsset;
using Pellmora::Asset::AssetManager;

namespace {

template <class T>
engine::Asset<AnyAsset> Load(const std::string& path) {
  return AssetManager::Instance().LoadAsset<T>(path);
}
template <class T>
engine::Asset<AnyAsset> LoadBundled(const std::string& path) {
  return AssetManager::Instance().LoadBundle<T>(path);
}

struct Group {
  std::string (*path)(const std::string& name);
  engine::Asset<AnyAsset> (*load)(const std::string& path);
  std::vector<std::string> names;
};

}  // namespace

// The level scene needs them all from its first frame on, so nothing is left to load later.
void DataManager::InitConfiguration() {
  std::vector<std::string> layouts;
  // One layout text for each row of table "Scene": id 101 gives "Map101". A map added to the table
  // is loaded without a change here.
  for (const Row& map : Rows("Scene")) layouts.push_back("Map" + map.Id());
  const Group groups[] = {
      {GameConfigs::GetUIPath, Load<Template>, {"itemperfabs0", "tips", "yanwu", "tandong"}},
      {GameConfigs::GetMaterialPath,
       Load<Material>,
       {"ui_jiushui", "ui_peiwang", "ui_pinqing", "ui_shijian", "ui_weixian", "ui_youxi"}},
      {GameConfigs::GetJsonPath, LoadBundled<TextAsset>, layouts},
  };
  for (const Group& group : groups) AllLoadCount += static_cast<int>(group.names.size());
  for (const Group& group : groups) {
    for (const std::string& name : group.names) {
      const engine::Asset<AnyAsset> loaded = group.load(group.path(name));
      // A failed asset is skipped and not counted; Configuration then returns null for its name.
      if (!loaded) continue;
      ConfigurationPrefabs[name] = loaded;
      ++NowLoadCount;
      if (name == "itemperfabs0")
        engine::LogInfo("Load itemperfabs0 Success >>>>>>>>> Count {}/{}", NowLoadCount, AllLoadCount);
    }
  }
}

std::string DataManager::GetModelName(const std::string& key) { return Row("Model", key).Text("name"); }

// Looks up the row by family and target level: an item at level 1 with `addLevel` 2 gets the row
// of level 3. ModelUpgrade is called with or without such a row, so the scene hears of the request
// in both cases.
std::string DataManager::GetModelUpgradeID(const Item& item, bool upgrade, int addLevel, bool init) {
  const Item itemDetails = item;  // the list it came from gets another one in its place
  const Row next = LevelRow(itemDetails->ModelKeyID, itemDetails->ModelLevel + addLevel);
  const std::string& itemID = next.Text("item_id");
  // Without a row for that level the upgrade is turned off, and the layout keeps its record even
  // when the caller asked for a raise.
  ModelUpgrade(itemDetails, itemID, upgrade && next, init, addLevel);
  return itemID;
}

void DataManager::ModelUpgrade(const Item& itemDetails, const std::string& itemID, bool upgrade, bool init,
                               int addLevel) {
  const ItemDetails& old = *itemDetails;
  ItemInfo next;
  next.ItemID = ToInt(itemID);
  next.ModelType = Row("SceneAreaFacilityLevel", next.ItemID).Int("model_id");
  next.ModelLevel = old.ModelLevel + addLevel;
  // ModelManager takes places in the text form of a layout, so the parsed numbers are written
  // back. An item has one position, and front() needs it to be there.
  next.StartPosition = layout_text::ToText(old.StartPosition.front());
  next.StartRotation = layout_text::ToText(old.StartRotation);
  next.StartScale = layout_text::ToText(old.StartScale);
  next.RegionName = old.RegionName;
  ModelManager::Instance->UpgradeItem(next, old, upgrade, init);
  // A mere preview ends here, and so does a chair, whose change stays in the scene.
  if (!upgrade || old.FunctionType == static_cast<int>(ModelType::Chair)) return;

  std::vector<Item>& items = MapDetails.MapItemDetails[old.RegionName];
  // Compares pointers, not contents. A record that has been replaced since the caller took it is
  // not found, and the layout stays as it is.
  const auto place = std::ranges::find(items, itemDetails);
  if (place == items.end()) return;
  // Works on a copy, so whoever still holds the old record keeps seeing the old level. The list is
  // not sorted again afterwards, which keeps each item's index.
  ItemDetails raised = old;
  raised.ModelType = next.ModelType;
  raised.ItemID = next.ItemID;
  raised.ModelLevel = next.ModelLevel;
  raised.RelationID.clear();
  *place = std::make_shared<ItemDetails>(std::move(raised));
}

void DataManager::CheckRegionDateByServer(const std::string& regionName) {
  // An unknown region gets an empty list here, and the range check below then skips its saved
  // items.
  std::vector<Item>& items = MapDetails.MapItemDetails[regionName];
  for (const std::shared_ptr<RegionData>& region : Player().GetCurMapData()->RegionDatas) {
    if (region->RegionName != regionName) continue;
    for (const ItemData& saved : region->ItemDatas) {
      // A saved id is the region's id times 100 plus the item's index: 304 in region 3 is index 4,
      // the fifth item of the sorted list.
      const int index = Minus(ToInt(saved.Id), Times(ToInt(region->RegionId), 100));
      if (index < 0 || index >= static_cast<int>(items.size())) continue;
      // Levels go up, never down: saved 3 against 1 in the layout gives one call with 2, while a
      // lower saved level changes nothing.
      const int missing = Minus(saved.Level, items[index]->ModelLevel);
      if (missing > 0) GetModelUpgradeID(items[index], true, missing, true);
    }
  }
}

// Can be called again for the same region: once it is open, later calls bring its item levels up
// to date and return false.
bool DataManager::UnlockRegion(const std::string& regionName) {
  const auto named = [&regionName](const auto& region) { return region->RegionName == regionName; };
  ModelManager& scene = *ModelManager::Instance;
  MapDetails::Regions& locked = MapDetails.LockRegionInfo;
  MapDetails::Regions& unlocked = MapDetails.UnlockRegionInfo;
  bool now = false;
  for (const std::shared_ptr<RegionData>& region : Player().GetCurMapData()->RegionDatas) {
    if (!named(region)) continue;
    const bool built = region->Built();
    // Tested before the move below, so a region that is opened in this round does not have its
    // levels checked here as well.
    if (built && std::ranges::any_of(unlocked, named)) CheckRegionDateByServer(regionName);
    const auto entry = std::ranges::find_if(locked, named);
    if (entry == locked.end()) continue;
    // An unfinished region is shown as being built but stays in the locked list, so a later call
    // can still open it.
    if (!built) {
      scene.ChangeRegionBuildType(regionName, RegionBuildType::Building);
      continue;
    }
    scene.ShowRegionColliderAndItem(regionName);
    // The shared pointer is copied before erase, which makes `entry` invalid.
    unlocked.push_back(*entry);
    locked.erase(entry);
    scene.ChangeRegionBuildType(regionName, RegionBuildType::Null);
    CheckRegionDateByServer(regionName);
    now = true;
  }
  return now;
}
