/*
 * Starts asynchronous loads and returns how many were requested, so that a caller can add up the
 * numbers and compare them with the calls of loaded_. Nothing here waits for an asset.
 * FinishPreload is a separate step for when everything has arrived.
 */
#include "start/asset_preload.h"

#include "engine/log.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/characters/ai_prefab_load.h"
#include "world/layout/data_manager.h"

using Pellmora::Asset::AssetManager;
using Pellmora::Asset::LoadedObject;

int AssetPreload::Asset(const std::string& path) {
  // The callback holds its own copy of loaded_, so it doesn't need this object to live until the
  // asset arrives.
  AssetManager::Instance().LoadAssetAsync<engine::AnyAsset>(path, [loaded = loaded_](LoadedObject) { loaded(); });
  return 1;
}

int AssetPreload::Assets(PathOf path, std::initializer_list<const char*> names) {
  for (const char* name : names) Asset(path(name));
  return static_cast<int>(names.size());
}

int AssetPreload::Layouts() {
  const std::vector<Row> maps = Rows("Scene");
  for (const Row& map : maps) {
    AssetManager::Instance().LoadBundleAsync<engine::AnyAsset>(GameConfigs::GetJsonPath("Map" + map.Id()),
                                                               [loaded = loaded_](LoadedObject) { loaded(); });
  }
  return static_cast<int>(maps.size());
}

int AssetPreload::Characters() {
  const std::vector<Row> rows = Rows("NPCInfos");
  for (const Row& row : rows) Asset(GameConfigs::GetUIPath(row.Text("name")));
  return static_cast<int>(rows.size());
}

void FinishPreload() {
  DataManager::Instance().InitConfiguration();
  AIPrefabLoad::Init();
  engine::LogInfo("loading finish");
}

std::string LevelSceneName() { return "Level" + Player().m_mapId; }
