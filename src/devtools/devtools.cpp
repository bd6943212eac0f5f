#include "devtools/devtools.h"

#include <memory>

#include "devtools/export/export_excel.h"
#include "devtools/project_folder.h"
#include "engine/scenes.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_listener.h"
#include "frame/game_configs.h"
#include "player/global_data_manater.h"
#include "ui/page.h"
#include "world/layout/data_manager.h"
#include "world/layout/file_system_manager.h"

namespace devtools {

namespace {

// As much of the game as reads its tables and templates.
void StartQuietly() {
  GameConfigs::LoadAssetMode = AssetLoadMode::LocalAssetBundler;
  Pellmora::Asset::AssetManager::Instance().InitMode(AssetLoadMode::LocalAssetBundler, -1, 0);
  DataManager::Instance().InitConfiguration();
  FileSystemManager::ProjectFolder = ProjectFolder();
}

}  // namespace

void OpenEditor(const std::string& map) {
  StartQuietly();
  Player().m_mapId = map;
  engine::Scenes::Load("Editor");
}

void ShowConsole() {
  class Console final : public MsgListener {
   public:
    Console() {
      On("Msg_LoadingMapFinish", [](const Values&) { Page::Put("MODController", Find("Canvas")); });
    }
  };
  static std::unique_ptr<Console> console;
  console = std::make_unique<Console>();
}

std::vector<std::string> ExportTables(const std::string& folder) {
  StartQuietly();
  return ExportExcel(folder);
}

}  // namespace devtools
