/*
 * Fixes the paths that each load mode gives for a page and a scene. Editor mode leads to XML files
 * and keeps the letter case, while the bundle modes use lower-case names without an extension,
 * below either the download or the streaming folder.
 */
#include "frame/game_configs.h"

#include "player/global_data_manater.h"
#include "tests/frame/frame_test.h"

using GameConfigsTest = FrameTest;

TEST_F(GameConfigsTest, PathsFollowTheLoadMode) {
  const engine::Folders& folders = engine::Engine::Paths();
  // Keeps the current map in step with the scene Level3 asked for below.
  GlobalDataManater::Instance().m_mapId = "3";
  struct Case {
    AssetLoadMode mode;
    std::string page, scene;
  };
  const std::string download = folders.persistent + "/DownLoad/Android";
  for (const Case& c :
       {Case{AssetLoadMode::Editor, folders.data + "/GameRes/Prefabs/uiMain.xml",
             folders.data + "/GameRes/level3/Level3.xml"},
        Case{AssetLoadMode::AssetBundler, download + "/prefabs/uimain", download + "/level3/level3"},
        Case{AssetLoadMode::LocalAssetBundler, folders.streaming + "/Android/prefabs/uimain",
             folders.streaming + "/Android/level3/level3"},
        Case{static_cast<AssetLoadMode>(7), download + "/prefabs/uimain", download + "/level3/level3"}}) {
    SCOPED_TRACE(static_cast<int>(c.mode));
    GameConfigs::LoadAssetMode = c.mode;
    EXPECT_EQ(GameConfigs::GetUIPath("uiMain"), c.page);
    EXPECT_EQ(GameConfigs::GetScenePath("Level3"), c.scene);
  }
  // The loop leaves the unknown mode set, so these last paths are read in it.
  EXPECT_EQ(GameConfigs::LocalAssetInfoPath(), download + "/AssetInfo.txt");
  EXPECT_EQ(GameConfigs::ServerVersionUrl(), GameConfigs::ResServerUrl + "/Android/version.txt");
}
