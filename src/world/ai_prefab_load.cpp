/*
 * Fills otherPref from the rows whose type isn't one of four character kinds. Init enters a name
 * with null and starts its load; the root object follows when that is done, so a reader may still
 * find null.
 */
#include "world/ai_prefab_load.h"

#include <set>

#include "engine/asset.h"
#include "engine/log.h"
#include "frame/asset_manager.h"
#include "frame/excel_data_helper.h"
#include "frame/game_configs.h"

using engine::Template;
using Pellmora::Asset::AssetManager;

void AIPrefabLoad::Init() {
  static const std::set<std::string> characters{"car", "employee", "custom", "card"};
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const TableData* table = tables.GetTable(File_Name);
  if (!table) {
    engine::LogInfo("table null");
    return;
  }
  for (const RowData& row : table->rowList) {
    if (characters.contains(tables.GetValue(&row, "type"))) continue;
    const std::string name = tables.GetValue(&row, "name");
    otherPref[name] = nullptr;
    if (name.empty()) continue;
    AssetManager::Instance().LoadAssetAsync<Template>(GameConfigs::GetUIPath(name), [](engine::Asset<Template> loaded) {
      // Looked up by the loaded template's own name, not the row's: without an entry under it the
      // template is dropped.
      if (loaded && otherPref.contains(loaded->Name())) otherPref[loaded->Name()] = loaded->Root();
    });
  }
}
