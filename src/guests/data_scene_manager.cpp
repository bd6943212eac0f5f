#include "guests/data_scene_manager.h"

#include "frame/define.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"

std::string DataSceneManager::GetValue(const std::string& prop, const std::string& id) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  return tables.GetValue(tables.GetRow(File_Name, id), prop);
}

std::string DataSceneManager::GetValue(const std::string& key) {
  return GetValue(key, GlobalDataManater::Instance().m_mapId);
}

float DataSceneManager::GetTime(const std::string& key) { return ToFloat(GetValue(key)); }

float DataSceneManager::GetSponsorsTime() {
  return ToFloat(GetValue(Property::sponsors_time, Define::LevelKey::level_1));
}
