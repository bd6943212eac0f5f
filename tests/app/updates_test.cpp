/*
 * Starts whole games against a local update server and checks what lands in the download folder,
 * which texts are shown and what is logged or sent. The server offers the files that a predicate
 * picks, and a test alters them with ChangeText, Write or Publish before a start or between two.
 * Where a later start must find an earlier one's files, both get the same folder and the earlier
 * one runs inside support::Apart, which hands back a string. The MapDownload tests begin inside a
 * map and follow another map's files up to the request to go there.
 */
#include <fmt/ranges.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <random>

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/engine.h"
#include "engine/scenes.h"
#include "engine/world.h"
#include "frame/assets/asset_data.h"
#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "player/region_data.h"
#include "tests/server/client.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/update_server.h"
#include "ui/maps/update_map_manager.h"

namespace fs = std::filesystem;

using support::Game;
using support::UpdateServer;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

const std::string kTips = "/prefabs/tips", kMusic = "/audios/music_day", kMap = "/json/map2";

bool IsFew(const std::string& path) { return path == kTips || path == kMusic || path == kMap; }

// Short paths begin with a slash, so they are appended without a separator.
fs::path Downloaded(const Game& game, const std::string& path) { return game.folder() + "/DownLoad/Android" + path; }

// The files whose download folder copy is the server's.
std::vector<std::string> Current(const Game& game, const UpdateServer& server) {
  // Both sides are read anew at each call, so after a change on the server an older download no
  // longer counts. A file that was never downloaded has no contents to compare equal and is left
  // out.
  std::vector<std::string> paths;
  for (const AssetData& asset : ParseAssetList(server.Read("/AssetInfo.txt")))
    if (engine::ReadFile(Downloaded(game, asset.shortPath)) == server.Read(asset.shortPath))
      paths.push_back(asset.shortPath);
  return paths;
}

std::string Tip() { return Game::Text("Text_tips(Clone)"); }

TEST(Updates, FetchEverythingOnceAndThenOnlyWhatChanged) {
  const UpdateServer server;
  // Shared by all four starts below: each finds what the ones before it have downloaded.
  const std::string folder = FreshFolder();
  // What a start fetches, and the text that it then shows.
  const auto start = [&] {
    Game game(server.Client(folder));
    EXPECT_TRUE(game.Await("Msg_DownloadFinish", 600));
    const std::string shown = Game::Text("Text_unPackTips");
    game.EnterMap();
    // Stays when no line of the log begins with "download:". That prefix has 9 characters, so
    // substr(9) leaves what follows it; with several such lines the last one wins.
    std::string fetched = "nothing";
    for (const std::string& line : game.TakeLog())
      if (line.starts_with("download:")) fetched = line.substr(9);
    return fetched + ", " + shown;
  };
  const std::string text = "正在解压资源，不消耗流量";
  // Counts the files that a first start should fetch: /prefabs/tips has no "level" in its path and
  // counts, /level2/level2 counts as the first map's, /level3/level3 does not.
  size_t files = 0;  // of other maps, none
  for (const AssetData& asset : ParseAssetList(server.Read("/AssetInfo.txt")))
    if (asset.shortPath.find("level") == std::string::npos || asset.shortPath.find("level2/") != std::string::npos)
      ++files;
  EXPECT_EQ(support::Apart(start), std::to_string(files) + ", " + text);
  EXPECT_EQ(support::Apart(start), "nothing, " + text);
  server.ChangeText(text, "新的文字");
  // One file differs now, and its new text is already on show in the very start that fetched it.
  EXPECT_EQ(support::Apart(start), "1, 新的文字");
  EXPECT_EQ(support::Apart(start), "nothing, 新的文字");
}

TEST(Updates, OfTablesReachThePlayersRecord) {
  const UpdateServer server([](const std::string& path) { return path.starts_with("/excel"); });
  server.ChangeText("06_00|18_00", "05_00|17_00");  // since the program was made
  const std::string folder = FreshFolder();
  const auto shifts = [&] {
    Game game(server.Client(folder));
    game.EnterMap();
    const auto region = Player().GetRegion("chip_room");
    return fmt::format("{}", fmt::join(region->m_shiftTimeList, " "));
  };
  // Shift times become minutes of the day: 05_00 is 5 * 60 = 300 and 17_00 is 17 * 60 = 1020. The
  // 06_00|18_00 that was replaced would have given 360 1080.
  EXPECT_EQ(support::Apart(shifts), "300 1020");
  // Looks for the text that the first change put there, since the original one is gone from the
  // server's tables.
  server.ChangeText("05_00|17_00", "07_00|19_00");
  EXPECT_EQ(support::Apart(shifts), "420 1140");
}

TEST(Updates, GoOnWhenTheServerComesBack) {
  UpdateServer server;
  Game game(server.Client());
  // Waits for the first folder to appear, so that the server stops in the middle of the download
  // and not before it.
  ASSERT_TRUE(game.Await([&] { return fs::exists(Downloaded(game, "/prefabs")); }));
  server.Server().Stop();
  ASSERT_TRUE(game.Await([] { return Tip() == UIText("DownloadFail"); }));
  game.Step(2);
  const std::vector<std::string> kept = Current(game, server);
  // Has to be an ASSERT: kept[0] is read next, and an empty list has no such element.
  ASSERT_THAT(kept, Contains(testing::_));
  // Equal contents would not show whether a file was fetched a second time, but its write time
  // does.
  const auto written = fs::last_write_time(Downloaded(game, kept[0]));
  server.Server().Start();
  // The same game goes on without a new start once the server answers again.
  game.EnterMap();
  EXPECT_EQ(fs::last_write_time(Downloaded(game, kept[0])), written);
  EXPECT_GT(Current(game, server).size(), 300u);
}

TEST(Updates, RefuseAFileThatDoesNotMatchItsMark) {
  const UpdateServer server(IsFew);
  const std::string sound = server.Read(kMusic);
  // Write changes the file alone. The list keeps the mark of the whole music, which the half does
  // not match.
  server.Write(kMusic, sound.substr(0, sound.size() / 2));
  Game game(server.Client());
  ASSERT_TRUE(game.Await([] { return Tip() == UIText("DownloadFail"); }));
  game.Step(2);
  // The refused half must not be left under the real name, while the two good files still arrive.
  EXPECT_FALSE(fs::exists(Downloaded(game, kMusic)));
  EXPECT_THAT(Current(game, server), testing::UnorderedElementsAre(kTips, kMap));
  EXPECT_THAT(game.TakeLog(), Contains(HasSubstr(kMusic + ":the file does not match its mark")));
  // With the whole file back, the game that reported the failure gets it on its own, and all three
  // files are there.
  server.Write(kMusic, sound);
  game.EnterMap();
  EXPECT_EQ(Current(game, server).size(), 3u);
}

TEST(Updates, WaitForFreeSpace) {
  const UpdateServer server(IsFew);
  Game game(server.Client());
  // A write beyond the size limit raises this signal, which by default ends the process. Ignored,
  // it lets the write fail with an error that the game can report.
  std::signal(SIGXFSZ, SIG_IGN);
  // Keeps the limits as they were, to be put back once the failure has been seen.
  rlimit limit{};
  ::getrlimit(RLIMIT_FSIZE, &limit);
  // Lowers the soft limit and leaves the hard one alone, because a process without privileges may
  // raise its soft limit again only up to the hard one.
  const rlimit full{1'000'000, limit.rlim_max};  // the music is larger
  ::setrlimit(RLIMIT_FSIZE, &full);
  ASSERT_TRUE(game.Await([] { return Tip() == UIText("WriteFail"); }));
  // The two smaller files fit under the limit and are not held up by the music.
  EXPECT_THAT(Current(game, server), testing::UnorderedElementsAre(kTips, kMap));
  ::setrlimit(RLIMIT_FSIZE, &limit);
  // The old limit is back by now, so the waiting game can write the music and go on.
  game.EnterMap();
  EXPECT_EQ(Current(game, server).size(), 3u);
}

TEST(Updates, StayInTheirFolder) {
  const UpdateServer server(IsFew);
  server.Write("/escaped.txt", "escaped");
  // From DownLoad/Android the two steps up lead to the game's folder itself, which is where the
  // test looks for escaped.txt. The file does exist on the server, so its absence there comes from
  // the path being refused.
  server.Write("/AssetInfo.txt", server.Read("/AssetInfo.txt") + "/../../escaped.txt#mark#7\n");
  Game game(server.Client());
  game.EnterMap();
  EXPECT_FALSE(fs::exists(game.folder() + "/escaped.txt"));
  EXPECT_THAT(game.TakeLog(), Contains(HasSubstr("'/../../escaped.txt' lies outside the folder")));
}

TEST(Updates, TakeMarksThatAreNoDigests) {
  const UpdateServer server(IsFew);
  // Replaces the whole list by one entry whose mark is plain words and whose line ends in \r\n.
  server.Write("/AssetInfo.txt", kTips + "#version 7#1\r\n");
  Game game(server.Client());
  game.EnterMap();
  // The stored list is not the server's byte for byte: where that one ends in \r\n, the copy ends
  // in \n\n.
  EXPECT_EQ(engine::ReadFile(Downloaded(game, "/AssetInfo.txt")), kTips + "#version 7#1\n\n");
}

TEST(Updates, BeginAnewFromTheProgramsOwnFilesWhenItIsNewer) {
  const UpdateServer server(IsFew);
  const std::string folder = FreshFolder();
  // Read before Publish, while the server still has the file that the program brings along.
  const std::string own = server.Read(kMusic);
  const std::string changed = engine::Bundle::Write({{"sound", "music_day", {{"music_day", "quiet"}}}});
  // Publish, unlike Write, leaves a list that fits the new file, so the game accepts it.
  server.Publish(kMusic, changed);
  support::Apart([&] {
    Game game(server.Client(folder));
    game.EnterMap();
    EXPECT_EQ(engine::ReadFile(Downloaded(game, kMusic)), changed);
    return "";
  });
  // Program and server must name the same version, or the game would send the player to the store
  // instead of updating.
  engine::Engine::SetVersion("1.1");
  server.Write("/version.txt", "1.1");
  Game game(server.Client(folder));
  // Between unpacking and updating, the folder holds the program's own music again. The check has
  // to come before EnterMap, after which the server's file has replaced it.
  ASSERT_TRUE(game.Await("msg_UnpackFinish"));
  EXPECT_EQ(engine::ReadFile(Downloaded(game, kMusic)), own);
  game.EnterMap();
  EXPECT_EQ(engine::ReadFile(Downloaded(game, kMusic)), changed);
}

TEST(Updates, ANewerProgramShowsItsOwnTextsAtOnce) {
  const UpdateServer server([](const std::string& path) { return path.starts_with("/excel"); });
  const std::string folder = FreshFolder();
  const std::string key = "CheckUpdateTips", text = "正在检查更新";
  // The first start leaves these old words in the folder, and the server goes on offering them.
  // The right text at the end can therefore only come from the program's own files.
  server.ChangeText(text, "旧的文字");
  support::Apart([&] {
    Game game(server.Client(folder));
    game.EnterMap();
    return "";
  });
  engine::Engine::SetVersion("1.1");
  server.Write("/version.txt", "1.1");
  Game game(server.Client(folder));
  // So short a step that unpacking has not finished, and the texts are still those of the earlier
  // download.
  game.Step(0.03f);
  EXPECT_THAT(UIText(key), HasSubstr("旧的文字"));
  ASSERT_TRUE(game.Await("msg_UnpackFinish"));
  EXPECT_THAT(UIText(key), HasSubstr(text));
}

// Whatever happened to the files since they came.
TEST(Updates, ReplaceWhatWasDamagedLater) {
  const UpdateServer server;
  const std::string folder = FreshFolder();
  const auto start = [&] {
    Game game(server.Client(folder));
    game.EnterMap();
    EXPECT_FALSE(UIText("CheckUpdateTips").empty());
    return std::to_string(Current(game, server).size());
  };
  const std::string whole = support::Apart(start);
  // A fixed seed gives the same row of random numbers in each run.
  std::mt19937 random(3);
  for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder + "/DownLoad/Android")) {
    // The list stays whole, so it still names the right marks for the damaged files.
    if (!file.is_regular_file() || file.path().filename() == "AssetInfo.txt") continue;
    std::string bytes = engine::ReadFile(file.path()).value();
    // XOR with a value other than zero always changes the byte: 0x41 becomes 0x60. The length
    // stays the same, so size alone gives nothing away. The modulus needs files of at least one
    // byte.
    bytes[random() % bytes.size()] ^= 0x21;
    engine::ReplaceFile(file.path(), bytes);
  }
  support::Apart(start);
  // The start before this one met the damage, and this one counts the files that are right again.
  // With 500 whole files at first, more than 50 would be needed.
  EXPECT_GT(std::stoi(support::Apart(start)), std::stoi(whole) / 10);  // those that were opened came anew
}

TEST(Updates, AMapForANewerProgramIsReplacedByTheProgramsOwn) {
  const std::string scene = "/level2/level2";
  const UpdateServer server([&](const std::string& path) { return path == scene; });
  // Published with a fitting mark, so the download itself succeeds. What fails is reading the
  // scene with its Hologram element, and the file then disappears from the folder while the player
  // still gets in.
  server.Publish(scene, engine::Bundle::Write({{"scene", "Level2", {{"Level2", "<scene><Hologram/></scene>"}}}}));
  Game game(server.Client());
  game.EnterMap();
  EXPECT_FALSE(fs::exists(Downloaded(game, scene)));
}

TEST(Updates, SoAreTablesAndLayoutsWithAMistake) {
  const std::string folder = FreshFolder();
  for (const std::string& path : {std::string("/excel/excelasset"), kMap}) {
    // A new server for each case offers just the one file, while the folder is shared by both
    // cases.
    const UpdateServer server([&](const std::string& one) { return one == path; });
    std::string bytes = server.Read(path);
    // Breaks the JSON without changing its length: {"a":1} becomes ["a":1}. The file must contain
    // {" somewhere, for the index is not checked.
    bytes[bytes.find("{\"")] = '[';
    server.Publish(path, support::Marked(bytes));
    const auto start = [&] {
      Game game(server.Client(folder));
      game.EnterMap();
      return std::string(fs::exists(Downloaded(game, path)) ? "still there" : "dropped");
    };
    support::Apart(start);  // the first start has read its tables before new ones come
    EXPECT_EQ(support::Apart(start), "dropped") << path;
  }
}

TEST(Updates, APageInPlaceOfTheListKeepsNobodyOut) {
  const UpdateServer server(IsFew);
  // The two # signs cut the line into three parts, just like an entry with path, mark and number,
  // so the page can pass for a list. Reaching the map is all that is asked.
  server.Write("/AssetInfo.txt", "<html><a href=\"#in\" style=\"color:#fff\">Log in to the hotel</a>\n");
  Game game(server.Client());
  game.EnterMap();
}

// The parameter is the ads option, and each test runs once without and once with it.
class AnotherVersion : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Ads, AnotherVersion, testing::Bool());

TEST_P(AnotherVersion, SendsThePlayerToTheStore) {
  const UpdateServer server(IsFew);
  server.Write("/version.txt", "1.0.0.1\n");
  app::Options options = server.Client();
  options.ads = GetParam();
  Game game(options);
  // Find's result is cast because the condition has to return a plain bool.
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("UpdateVersionWindow(Clone)")); }));
  game.Step(2);
  EXPECT_EQ(Game::Text("UpdateVersionWindow(Clone)/Text_msg"), UIText("VersionUpdateText"));
  EXPECT_EQ(static_cast<bool>(engine::Find("Image_title_cn")), GetParam());
  // Nothing goes to the game server while the window is up.
  EXPECT_THAT(game.Sent(), IsEmpty());
  game.Tap("UpdateVersionWindow(Clone)/Button_ok");
  EXPECT_THAT(game.TakeLog(), Contains(HasSubstr("page: http://")));
  // Button_ok has opened the page and left the window in place, so the second button can still be
  // tapped; that one stops the engine.
  game.Tap("UpdateVersionWindow(Clone)/Button_cancle");
  EXPECT_FALSE(engine::Engine::Running());
}

TEST(Updates, AreNotNeededToPlay) {
  app::Options options;
  options.http = "127.0.0.1:1";  // nobody listens there
  Game game(options);
  game.EnterMap();
  EXPECT_THAT(game.TakeLog(), Contains(HasSubstr("/AssetInfo.txt")));
}

TEST(Updates, AFileThatNeverComesKeepsNobodyOut) {
  const UpdateServer server(IsFew);
  // The extra entry names a file that the server does not have. Unlike a server that is gone, this
  // must not hold the player back, and the real files still come.
  server.Write("/AssetInfo.txt", server.Read("/AssetInfo.txt") + "/audios/lost#mark#7\n");
  Game game(server.Client());
  game.EnterMap();
  EXPECT_TRUE(fs::exists(Downloaded(game, kMusic)));
}

// Another map's files come when the player goes there.
class MapDownload : public testing::Test {
 protected:
  static constexpr const char* kDialog = "DownloadMapWindow(Clone)";

  // Sent hands out the requests so far and forgets them; called here, it keeps those of the start
  // out of each test's lists.
  MapDownload() {
    game.EnterMap();
    game.Sent();
  }
  void Pick(const std::string& map) {
    UpdateMapManager::Instance().ChangeScene(map);
    game.Step(0.2f);
  }
  // False both for an object that does not exist and for one that is there but hidden.
  static bool Shown(const std::string& name) {
    const auto object = engine::Find(name);
    return object && object->ActiveInScene();
  }
  std::vector<std::string> SentOfMaps() {
    std::vector<std::string> sent = game.Sent();
    // Keeps the two requests that go to a map, 702d and 7020. Others are dropped for good, since
    // Sent has already handed them out.
    std::erase_if(
        sent, [](const std::string& request) { return !request.starts_with("702d") && !request.starts_with("7020"); });
    return sent;
  }

  // Declared before the game, which needs its address to start, and so destroyed after it.
  UpdateServer server{[](const std::string& path) { return path.starts_with("/level"); }, "1"};
  Game game{server.Client()};
};

TEST_F(MapDownload, AsksFirstAndEntersTheMapAtItsEnd) {
  Pick("2");
  ASSERT_TRUE(Shown(kDialog));
  // The dots match any character, so a size such as 0.05M fits.
  EXPECT_THAT(Game::Text(std::string(kDialog) + "/Text_size"), testing::MatchesRegex("0.0.M"));
  EXPECT_THAT(SentOfMaps(), IsEmpty());
  game.Tap(std::string(kDialog) + "/Button_ok");
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  // The request goes out only after the files have come: before the tap the list was still empty.
  EXPECT_THAT(SentOfMaps(), ElementsAre("702d 2"));
  EXPECT_EQ(engine::Scenes::Active(), "Level2");
  EXPECT_TRUE(fs::exists(Downloaded(game, "/level2/level2")));
  EXPECT_FALSE(fs::exists(Downloaded(game, "/level3/level3")));
}

TEST_F(MapDownload, GoesOnBehindTheSmallWindow) {
  Pick("2");
  game.Tap(std::string(kDialog) + "/Button_ok");
  UpdateMapManager::Instance().CloseAssetUI();
  EXPECT_FALSE(Shown(kDialog));
  EXPECT_TRUE(Shown("Downloading"));
  game.Step(0.5f);
  EXPECT_FALSE(Shown("Downloading"));
  // With the dialog closed, the finished download does not move the player. He has to pick the map
  // again, and then goes there without being asked.
  EXPECT_THAT(SentOfMaps(), IsEmpty());
  Pick("2");  // now nothing is missing
  EXPECT_THAT(SentOfMaps(), ElementsAre("702d 2"));
}

TEST_F(MapDownload, ComesWhenAnotherGameHasGoneToTheMap) {
  {
    // A second connection for the same player goes to map 2. The block ends it before the first
    // game takes its next steps.
    Client other(server.Server().port());
    other.LogIn(Player().m_userAcount);
    other.Send({"9998", "0"});
    other.Ask({"702d", "2"}, "a010");
  }
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("MessageBox(Clone)")); }));
  game.Tap("MessageBox(Clone)/Button_ok");
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  EXPECT_EQ(engine::Scenes::Active(), "Level2");
  EXPECT_TRUE(fs::exists(Downloaded(game, "/level2/level2")));
}

TEST_F(MapDownload, EndsWithItsScene) {
  Pick("2");
  game.Tap(std::string(kDialog) + "/Button_ok");
  // Leaves the scene while the files of map 2 are still on their way.
  engine::Scenes::Load("ChangeScene");
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  Pick("3");
  // No download was begun for map 3, so a small window here could only be left over from map 2.
  UpdateMapManager::Instance().CloseAssetUI();
  EXPECT_FALSE(Shown("Downloading"));
}

TEST_F(MapDownload, TurnsToTheMapThatWasPickedLast) {
  Pick("2");
  game.Tap(std::string(kDialog) + "/Button_ok");
  UpdateMapManager::Instance().ChangeScene("3");
  game.Step(0.5f);
  // Map 2's request must not slip out after the player has turned to map 3; the dialog asks again
  // for the new map.
  EXPECT_THAT(SentOfMaps(), IsEmpty());
  ASSERT_TRUE(Shown(kDialog));
  game.Tap(std::string(kDialog) + "/Button_ok");
  game.Step(0.5f);
  EXPECT_THAT(SentOfMaps(), ElementsAre("7020 3"));
  EXPECT_TRUE(fs::exists(Downloaded(game, "/level3/level3")));
}

}  // namespace
