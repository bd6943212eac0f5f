/*
 * Prepares the scene of the current map and reports when it is ready. Starting finds the parent
 * objects, collects the item templates, fills the effect pools and then has DataManager load the
 * layout; this order matters, as CreatItem needs both the parent and the templates.
 * LoadingMapFinish then starts a task that brings the regions in line with the player's data
 * before it sends the message.
 */
#include "world/models/model_manager.h"

#include <algorithm>

#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/object_pool_manager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "world/layout/data_manager.h"
#include "world/models/model.h"
#include "world/models/model_config.h"
#include "world/parameters.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(ModelManager);

using Pellmora::Asset::AssetManager;

namespace {

constexpr int kPooledEffects = 20;

void MakePool(const std::string& effect) {
  if (const auto original = DataManager::Instance().Configuration<Template>(effect))
    ObjectPoolManager::Instance().Init(original->Root(), kPooledEffects);
}

}  // namespace

// Set here and not in OnStart, because the items' own OnStart already reads it.
void ModelManager::OnCreate() { Instance = this; }

void ModelManager::OnStart() {
  On("Msg_DayNightChange", [this](const Values& args) {
    Parameters::ALLWORKTYPE = args.at(0).As<WorkType>();
    DayNightChange(Parameters::ALLWORKTYPE);
  });
  LogInfo("init ModelManager!!!");
  InitItemManager();
  SortItems();
}

void ModelManager::InitItemManager() {
  AllModel = Find("AllItem");
  equip_ = AllModel->Find(ModelConfig::MapTypeEquip);
}

void ModelManager::SortItems() {
  const std::string& map = Player().m_mapId;
  TakeTemplates(DataManager::Instance().Configuration<Template>("itemperfabs0"));
  // The map's own templates come second, so one with the same index replaces the shared one.
  TakeTemplates(AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetLevelPrefabPath("itemperfabs" + map)));
  MakePool("yanwu");
  MakePool("tandong");
  engine::Guard([&] { return "load map " + map + " error"; },
                [&] { DataManager::Instance().LoadMapItemData("Map" + map); });
}

void ModelManager::TakeTemplates(const engine::Asset<Template>& container) {
  if (!container) return;
  for (Ref<Object> child : container->Root()->Children()) {
    const Row row = Row::With("Model", {{"model", child->Name()}});
    const int slot = row.Int("index");
    // Children that table "Model" doesn't know, or that have a negative index, are no templates.
    if (!row || slot < 0) continue;
    // Indexes may come in any order and leave gaps: 7 as the first makes eight slots, seven of
    // them empty. CreatItem checks for empty ones.
    if (slot >= static_cast<int>(Models.size())) Models.resize(slot + 1);
    Models[slot] = child;
    // Copies get their Model component and its ModelType from the template; CreatItem relies on
    // the component and doesn't set the type.
    child->GetOrAdd<Model>()->ModelType = row.Int("id");
  }
}

// Heights are the same in layout and scene, so y stays 0.
Vec3 ModelManager::GetMapShiftPos() {
  const Row map("Scene", Player().m_mapId);
  return {map.Float("shift_x"), 0, map.Float("shift_z")};
}

void ModelManager::LoadingMapFinish(const std::string& mapName) { StartTask(MakeReady(mapName)); }

// Waits a frame, so that everybody in the scene hears of the map.
Task ModelManager::MakeReady(std::string mapName) {
  // The task has its own copy of the name, since it goes on after the caller's string may be gone.
  const std::shared_ptr<MapData> map = Player().GetCurMapData();
  DataManager& data = DataManager::Instance();
  const auto listed = [](const MapDetails::Regions& regions, const RegionData& region) {
    return std::ranges::count(regions, region.RegionName, &RegionInfo::RegionName) > 0;
  };
  // The player's regions are matched by name with the layout's two lists: those unlocked there are
  // checked, then those still locked there are unlocked. A region in neither list is left alone.
  for (const auto& region : map->RegionDatas)
    if (listed(data.MapDetails.UnlockRegionInfo, *region)) data.CheckRegionDateByServer(region->RegionName);
  for (const auto& region : map->RegionDatas)
    if (listed(data.MapDetails.LockRegionInfo, *region)) data.UnlockRegion(region->RegionName);
  SceneHelper::Instance().DisableHightLight();
  co_await NextFrame();
  Fire("Msg_LoadingMapFinish", {mapName});
}

void ModelManager::DayNightChange(WorkType workType) { SceneHelper::SetLightObjState(AllModel, workType); }

Task ModelManager::Recycle(Ref<Object> go, float time) {
  co_await Seconds(time);
  // The object may have been destroyed during the wait.
  if (go) ObjectPoolManager::Instance().Recycle(go);
}
