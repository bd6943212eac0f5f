/*
 * Looks up cells of table "Scene": the row is a map's id, the column a property. Nothing is kept
 * here, so each call follows the map in m_mapId at that moment.
 */
#include "guests/data_scene_manager.h"

#include "frame/define.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"

std::string DataSceneManager::GetValue(const std::string& prop, const std::string& id) {
  return Row(File_Name, id).Text(prop);
}

std::string DataSceneManager::GetValue(const std::string& key) { return GetValue(key, Player().m_mapId); }

float DataSceneManager::GetTime(const std::string& key) { return ToFloat(GetValue(key)); }

float DataSceneManager::GetSponsorsTime() {
  return ToFloat(GetValue(Property::sponsors_time, Define::LevelKey::level_1));
}
