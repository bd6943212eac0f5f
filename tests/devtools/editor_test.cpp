#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "devtools/editor/controlll_manager.h"
#include "devtools/editor/layout_edit_mode.h"
#include "engine/assets/files.h"
#include "engine/input/input.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "world/layout/file_system_manager.h"
#include "world/models/model_manager.h"

namespace {

using engine::Input;
using engine::Key;

// The layout editor under a mouse, with a project folder of its own.
class Editor : public testing::Test {
 protected:
  void Open(const std::string& map) {
    app::Options options;
    options.edit = map;
    options.size = "1600x900";
    game_ = std::make_unique<support::Game>(options);
    FileSystemManager::ProjectFolder = folder_.string() + "/";
    game_->EnterMap();
    game_->Step(0.1f);
  }
  static ControlllManager& editor() { return *ControlllManager::Instance; }
  static LayoutDraft& draft() { return editor().draft; }

  std::filesystem::path folder_ = FreshFolder();
  std::unique_ptr<support::Game> game_;
};

}  // namespace

TEST_F(Editor, EveryMapIsSavedAsItCame) {
  for (const char* map : {"1", "2", "3", "4", "5", "101"}) {
    SCOPED_TRACE(map);
    Open(map);
    const std::string name = "Map" + std::string(map);
    const std::string played = engine::Json(*FileSystemManager::GetInstance().GetMapData(name)).dump();
    editor().Save();
    EXPECT_EQ(engine::Json(draft().Record(map)).dump(), played);
    game_.reset();
  }
}
