/*
 * Runs the simple launcher against a local update server and checks which bundles each start
 * downloads. Start() plays one whole start, from the update through the login to the map, and
 * picks the fetched bundles out of the game's log. The test repeats it on the same folder, so each
 * start builds on what the earlier ones left there.
 */
#include <gtest/gtest.h>

#include "engine/assets/template_reader.h"
#include "engine/scenes.h"
#include "engine/world.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/update_server.h"

using support::Game;

namespace {

constexpr const char* kScene = R"(
<scene name="Loading">
  <node name="SocketManager"><SocketManager/></node>
  <node name="AudioMannager"><AudioMannager/></node>
  <canvas name="Canvas">
    <panel name="Launcher" anchor="stretch" size="0,0">
      <Launcher NeedLoading="true" BuildScene="true" m_downloadPanel="Panel_download"
        m_downloadText="Panel_download/Text" m_downloadSlider="Panel_download/Slider"
        m_downloadProgress="Panel_download/Text_size" m_loginBtn="Panel_login/Button"
        m_loadingSlider="Panel_loading/Slider" m_progressText="Panel_loading/Text"/>
      <panel name="Panel_download" active="false">
        <text name="Text"/><text name="Text_size"/><slider name="Slider"><text name="Text_progress"/></slider>
      </panel>
      <panel name="Panel_login" active="false"><button name="Button" size="300,100"/></panel>
      <panel name="Panel_loading" active="false"><text name="Text"/><slider name="Slider"/></panel>
    </panel>
  </canvas>
</scene>)";

// With the simple launcher in its loading scene: updates, logs in and enters the map. The bundles it fetched.
std::string Start(const app::Options& options) {
  Game game(options);
  const engine::Asset<engine::SceneAsset> scene =
      std::make_shared<engine::SceneAsset>("Loading", engine::ReadTemplate(kScene, "Loading"));
  engine::ShareAsset(scene);
  // The panels are in the scene from the beginning but inactive, so finding one by name means that
  // the launcher has switched it on.
  const auto panel = [](const char* name) { return static_cast<bool>(engine::Find(name)); };
  EXPECT_TRUE(game.Await([&] { return panel("Panel_login"); }, 600));
  EXPECT_FALSE(panel("Panel_download"));
  game.Tap("Panel_login/Button");
  EXPECT_TRUE(game.Await([&] { return panel("Panel_loading"); }));
  game.EnterMap();
  std::string fetched;
  // The 7 skips "Android" but keeps the slash: a path ending in Android/prefabs/tips adds
  // "/prefabs/tips". The names are joined without a separator, in the order of the log.
  for (const std::string& line : game.TakeLog())
    if (line.starts_with("写入:")) fetched += line.substr(0, line.find(" 成功")).substr(line.find("Android/") + 7);
  return fetched;
}

TEST(SimpleLauncher, FetchesWhatTheServersManifestHasChanged) {
  const std::string tables = "/excel/excelasset", tips = "/prefabs/tips";
  const std::string folder = FreshFolder();
  const support::UpdateServer server;
  const auto start = [&] { return Start(server.Client(folder)); };
  EXPECT_EQ(support::Apart(start), "");

  server.ChangeText("正在下载资源", "新的文字");
  std::string changed = server.Read(tips);
  // The new text is as long as the old one, 7 characters. If the old one were not found, replace
  // would throw.
  changed.replace(changed.find("0,1.2,0"), 7, "0,1.3,0");
  changed = support::Marked(changed);
  server.Publish(tips, changed);
  // The published bundle is whole, but the file behind it is cut to 50 bytes, so this download
  // fails and only the tables arrive.
  server.Write(tips, changed.substr(0, 50));
  EXPECT_EQ(support::Apart(start), tables);
  server.Write(tips, changed);
  // With the file restored, the next start fetches the tips, and the tables once more. After that
  // nothing is left to fetch.
  EXPECT_EQ(support::Apart(start), tips + tables);  // what failed is not forgotten
  EXPECT_EQ(support::Apart(start), "");
}

}  // namespace
