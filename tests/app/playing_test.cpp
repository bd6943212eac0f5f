/*
 * Plays whole games against a real or a scripted server and checks that both sides still agree
 * after lost connections, restarts, changes of map and lost files. The tests drive the game with
 * Step and Await, where Await takes the name of a message or a condition. Those that read the kept
 * account first wait until nothing is due outside and then stop the server, so that the client is
 * compared with a finished state.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/clock.h"
#include "engine/json.h"
#include "engine/names.h"
#include "engine/outside.h"
#include "engine/scenes.h"
#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "player/socket_manager.h"
#include "tests/server/client.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/kept_player.h"
#include "ui/page.h"
#include "world/characters/action_base.h"

using support::Game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

using Lines = std::vector<std::string>;

// A message that nobody hears yet is no fault.
Lines Complaints(Game& game) {
  Lines lines = game.TakeLog(engine::LogLevel::Warning);
  std::erase_if(lines, [](const std::string& line) { return line.starts_with("Fire msg: msg has no receiver!"); });
  return lines;
}

class EveryVariant : public testing::TestWithParam<bool> {};
// Bool() runs the test twice, without ads and with them.
INSTANTIATE_TEST_SUITE_P(Ads, EveryVariant, testing::Bool());

TEST_P(EveryVariant, ReachesTheMapWithoutMissingAnything) {
  Game game({.ads = GetParam()});
  ASSERT_TRUE(game.Await("Msg_CheckUpdateFinish"));
  game.Step(0.1f);
  EXPECT_EQ(Game::Text("Text_unPackTips"), GetParam() ? "正在解压资源，不消耗流量" : "Unpacking, this uses no data");
  EXPECT_NE(Game::Text("Text_tips"), "");
  game.EnterMap();
  game.Step(3);
  EXPECT_THAT(Complaints(game), IsEmpty());
}

TEST(Playing, TellsOfItsFirstStartOnce) {
  const std::string folder = FreshFolder();
  // Both runs get the same folder, so the second finds what the first has kept there and must
  // report nothing.
  const auto events = [&folder] {
    Game game({.data = folder});
    game.EnterMap();
    std::string all;
    for (const std::string& line : game.TakeLog())
      if (line.starts_with("report ftue")) all += line.substr(7) + "\n";
    return all;
  };
  EXPECT_EQ(support::Apart(events), "ftue_00_gameload\nftue_05_mainMenuEnter\n");
  EXPECT_EQ(support::Apart(events), "");
}

TEST(Playing, WaitsForAServerThatComesLater) {
  Game game({}, Game::Scripted);
  game.script().Leave();
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("MessageBox(Clone)")); }));
  EXPECT_EQ(Game::Text("Text_tips(Clone)"), UIText("ConnectFail"));
  // Nothing may count as sent while the server is away; after its return the login must go out
  // once, not once for each attempt.
  EXPECT_THAT(game.Sent(), IsEmpty());
  game.script().Return();
  game.Tap("MessageBox(Clone)/Button_ok");
  game.EnterMap();
  EXPECT_THAT(game.Sent(), ElementsAre("7000"));
}

TEST(Playing, KeepsTheTimeOfAServerThatRunsAsFast) {
  Game game({.speed = 1000}, Game::Scripted);
  game.EnterMap();
  const int before = Player().GetCurServerTimeStamp();
  // At speed 1000, 20 real milliseconds are 20 seconds for the server. The game makes no step
  // meanwhile, so its idea of the server's time has to follow the real clock.
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  EXPECT_GE(Player().GetCurServerTimeStamp(), before + 20);
}

// It sends the player to a map that it never told him of, and is gone.
TEST(Playing, GoesOnAfterALossDuringAChangeOfMap) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  game.script().Send("a010|0|0|scene|3");
  ASSERT_TRUE(game.Await("Msg_changeScene"));
  // The server leaves after the change of map has begun and before the new map is loaded, so the
  // loss falls into the loading.
  game.script().Leave();
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("MessageBox(Clone)")); }));
  game.script().Return();
  game.Tap("MessageBox(Clone)/Button_ok");
  ASSERT_TRUE(game.Await("Msg_Reconnect"));
  EXPECT_EQ(engine::Time::Scale(), 1);
  game.Step(30);
  // People acting on the map half a minute later show that it is alive and not merely loaded.
  EXPECT_GT(engine::FindAll<ActionBase>().size(), 3u);
}

TEST(Playing, AgreesWithAServerThatWasRestarted) {
  Game game;
  game.EnterMap();
  // Half an hour of play moves the money away from its first values, before the restart and again
  // after it.
  game.Step(1800);
  game.real().Stop();
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("MessageBox(Clone)")); }));
  // The game stands still while the question is open, so it earns nothing that the server doesn't
  // know of.
  EXPECT_EQ(engine::Time::Scale(), 0);
  game.real().Start();
  // Empties the record of sent requests, so that the 7000 found below can only come from the new
  // connection.
  game.Sent();
  game.Tap("MessageBox(Clone)/Button_ok");
  ASSERT_TRUE(game.Await([] { return engine::Time::Scale() == 1; }));
  game.Step(1800);
  EXPECT_THAT(game.Sent(), Contains("7000"));
  ASSERT_TRUE(game.Await([] { return !engine::Outside::Due(); }));
  game.real().Stop();

  const GlobalDataManater& player = GlobalDataManater::Instance();
  const engine::Json account = support::KeptPlayer(game.folder());
  EXPECT_EQ(account.at("diamonds"), player.m_diamondNum);
  EXPECT_EQ(account.at("gold"), player.m_goldNum);
  for (const engine::Json& map : account.at("maps")) {
    const auto mine = GlobalDataManater::Instance().GetMapData(map.at("i").get<std::string>());
    // The client holds its cash in two parts and the server their sum, so both parts are added
    // before comparing.
    EXPECT_NEAR(map.at("g").get<float>(), mine->CashNum + mine->TempCash, 0.01f);
    // Guards the comparison above, which would prove little if the cash had never moved from 5000.
    EXPECT_NE(mine->CashNum, 5000) << "nothing was earned or paid";
    EXPECT_EQ(map.at("o"), mine->OxygenNum);
    EXPECT_EQ(map.at("A").size(), mine->RegionDatas.size());
  }
}

TEST(Playing, TellsAtOnceWhatALostConnectionBrought) {
  Game game;
  game.EnterMap();
  game.Step(5);
  game.real().Stop();
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("MessageBox(Clone)")); }));
  // 600 seconds are ten minutes, the least that the offline time must show below.
  game.Step(600);
  game.real().Start();
  game.Tap("MessageBox(Clone)/Button_ok");
  ASSERT_TRUE(game.Await([] { return Page::IsOpen("offlineearnings"); }, 5));
  game.Step(3);
  const GlobalDataManater& player = GlobalDataManater::Instance();
  EXPECT_GE(player.GetCurMapData()->OfflineTimeMinute, 10);
  EXPECT_LE(player.MinutesBehind(), 2);
  ASSERT_TRUE(game.Await([] { return !engine::Outside::Due(); }));
  game.real().Stop();
  EXPECT_NEAR(support::KeptPlayer(game.folder()).at("maps").at(0).at("g").get<float>(), player.GetCurMapData()->CashNum,
              0.01f);
}

TEST(Playing, GoesOnWhereAnotherGameHasLeftThePlayer) {
  Game game;
  game.EnterMap();
  GlobalDataManater& player = Player();
  {
    // A second client takes over the account, which costs the game its connection, and buys region
    // 203. The game can't know of the purchase until it has connected again, so the region is
    // expected to be missing first and present later.
    Client other(game.real().port());
    other.LogIn(player.m_userAcount);
    other.Send({"9998", "0"});
    other.Ask({"7021", "203"}, "a022");
  }
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::Find("MessageBox(Clone)")); }));
  EXPECT_FALSE(player.GetRegion("roulette"));
  game.Step(600);
  game.Tap("MessageBox(Clone)/Button_ok");
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  EXPECT_TRUE(player.GetRegion("roulette"));
  EXPECT_TRUE(game.Await([] { return Page::IsOpen("offlineearnings"); }, 5));
}

TEST(Playing, GoesToAnotherMapFromBetweenTwo) {
  Game game({.map = "101"});
  game.EnterMap();
  {
    Client other(game.real().port());
    other.LogIn(Player().m_userAcount);
    other.Send({"9998", "0"});
    // Moves the player to map 2 on the server while the game still shows map 101.
    other.Ask({"702d", "2"}, "a010");
  }
  ASSERT_TRUE(game.Await([] { return SocketManager::Away(); }));
  // The scene between two maps is loaded by hand, so that the connection comes back while no map
  // is there. The game must then go to the server's map, not back to its own.
  engine::Scenes::Load("ChangeScene");
  ASSERT_TRUE(game.Await([] { return engine::Scenes::Active() == "ChangeScene"; }));
  SocketManager::instance->Connect();
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  EXPECT_EQ(engine::Scenes::Active(), "Level2");
}

TEST(Playing, BeginsAnewOnAServerThatLostItsAccounts) {
  server::Options options{.port = 0, .tables = {app::DataFolder() + "/tables"}};
  auto server = std::make_unique<server::GameServer>(options);
  server->Start();
  // Port 0 lets the system choose a port. The chosen one is kept in the options, so that the
  // second server listens where the game looks for it.
  options.port = server->port();
  Game game({.server = fmt::format("127.0.0.1:{}", options.port)});
  game.EnterMap();
  Send({"7021", "203"});
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Player().GetRegion("roulette")); }));
  server.reset();
  server = std::make_unique<server::GameServer>(options);
  server->Start();
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  // The region bought before is gone, because the game took the new server's state and didn't keep
  // its own.
  EXPECT_FALSE(Player().GetRegion("roulette"));
}

TEST(Playing, LostSettingsLoseNoResort) {
  const std::string folder = FreshFolder();
  const auto account = [&folder] {
    Game game({.data = folder});
    game.EnterMap();
    return GlobalDataManater::Instance().m_userAcount;
  };
  const std::string first = support::Apart(account);
  // The result also proves that the file was there; otherwise the test would pass without having
  // lost anything.
  EXPECT_TRUE(std::filesystem::remove(folder + "/settings.json"));
  EXPECT_EQ(support::Apart(account), first);
}

TEST(Playing, AsksAgainForARewardWhoseAnswerWasLost) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  Send({"7051", "1", "201"});
  // Reading the record also empties it, so the request found after the reconnection is a second
  // sending and not this first one.
  ASSERT_TRUE(game.Await([&] { return !game.Sent().empty(); }));
  game.script().Close();
  ASSERT_TRUE(game.Await("Msg_Reconnect"));
  EXPECT_THAT(game.Sent(), Contains("7051 1 201"));
  game.script().Send("a020|28753|2|5000|0|0|0|20|0");  // the answer
  ASSERT_TRUE(game.Await("Msg_ServerReturn"));
  game.script().Close();
  ASSERT_TRUE(game.Await("Msg_Reconnect"));
  // Once answered, the request must be forgotten, or another loss would ask for the same reward
  // twice.
  EXPECT_THAT(game.Sent(), Not(Contains(HasSubstr("7051"))));
}

}  // namespace
