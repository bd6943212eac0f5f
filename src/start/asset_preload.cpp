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
  const std::vector<std::string> paths = CharacterPaths();
  for (const std::string& path : paths) Asset(path);
  return static_cast<int>(paths.size());
}

int AssetPreload::InterfaceSounds() {
  return Assets(GameConfigs::GetAudioPath,
                {"night_sound", "morning_sound", "ArrowShot", "menu_close", "menu_open", "pay_salary_sound",
                 "room_washbasin_sound_loop", "ui_button_click", "ui_count_resource", "ui_get_star", "ui_win_resource",
                 "cash_register_1", "cash_register_2"});
}

std::vector<std::string> CharacterPaths() {
  std::vector<std::string> paths;
  for (const Row& row : Rows("NPCInfos")) paths.push_back(GameConfigs::GetUIPath(row.Text("name")));
  return paths;
}

void FinishPreload() {
  DataManager::Instance().InitConfiguration();
  AIPrefabLoad::Init();
  engine::LogInfo("loading finish");
}

std::string LevelSceneName() { return "Level" + Player().m_mapId; }
