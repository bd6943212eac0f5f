/*
 * Runs a whole game through Game, advances it by hand and checks what the scene makes of the time
 * that passed: hour and sunlight, income after a standstill, building sites, boards, the task
 * reminder, the log and the time played. A test enters the map first and then steps or awaits a
 * message, so its expected values depend on everything stepped before. The results are read from
 * the GlobalDataManater singleton and from scene objects found by name.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/drawing/rendering.h"
#include "engine/drawing/text_mesh.h"
#include "engine/engine.h"
#include "engine/world.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"

using engine::Find;
using support::Game;

namespace {

// Returns the colour by value, so a reading taken at noon stays as it was while the light goes on
// changing.
engine::Color Sun() { return Find("Sun")->Get<engine::Light>()->GetColor(); }

TEST(GameManager, TurnsTheHoursIntoLightAndShifts) {
  Game game;
  game.EnterMap();
  const GlobalDataManater& player = GlobalDataManater::Instance();
  EXPECT_EQ(player.m_curHour, 11);
  const engine::Color noon = Sun();
  ASSERT_TRUE(game.Await("Msg_DayNightChange", 240));
  EXPECT_EQ(player.m_curHour, 18);
  EXPECT_EQ(Game::Text("amText"), "06:00  PM");
  game.Step(61);
  EXPECT_LT(Sun().r, noon.r * 0.7f);
  ASSERT_TRUE(game.Await("Msg_DayNightChange", 330));
  EXPECT_EQ(player.m_curHour, 6);
}

TEST(GameManager, HurriesThroughTheTimeThatStoodStill) {
  Game game;
  game.EnterMap();
  game.Step(1);
  const engine::Color noon = Sun();
  engine::Time::SetScale(0);
  game.Step(300);
  engine::Time::SetScale(1);
  // Called to empty the record of requests: the check at the end then sees just what was sent
  // while catching up.
  game.Sent();
  game.Step(5);
  EXPECT_LE(Player().MinutesBehind(), 2);
  // The 300 seconds at scale 0 count as ten hours, made up within five seconds: 11 + 10 = 21.
  EXPECT_EQ(Player().m_curHour, 21);
  EXPECT_LT(Sun().r, noon.r * 0.7f);
  EXPECT_THAT(game.Sent(), testing::Contains("7024 207")) << "the income of eight o'clock";
}

TEST(GameManager, ShowsTheTwoCheapestSitesThatCanBeBuilt) {
  Game game;
  game.EnterMap();
  game.Step(2);
  EXPECT_TRUE(Find("slot_machine|CanBuild"));
  EXPECT_TRUE(Find("roulette|CanBuild"));
  EXPECT_FALSE(Find("pull_machine|CanBuild"));
}

TEST(GameManager, ItsBoardsTellTheFreePlaces) {
  Game game;
  game.EnterMap();
  game.Step(2);
  const auto board = [](const char* name) { return Find(name)->Get<engine::TextMesh>()->Text(); };
  Fire("Msg_UpdateInsideCustomNum", {1});
  EXPECT_EQ(board("CapacityText"), std::to_string(Player().GetCurMapData()->GuestPlaces() - 1));
  Fire("Msg_UpdateParkNum", {5, 2});
  EXPECT_EQ(board("CarNumText"), "3");
}

TEST(GameManager, RemindsOfTasksWhenNothingIsBuilt) {
  Game game;
  game.EnterMap();
  game.Step(50);
  EXPECT_FALSE(Find("taskHintImage"));
  // The wait starts again here: 50 seconds are still too few, 50 + 11 = 61 are enough.
  GlobalDataManater::Instance().LastUpgradeTime = 0;  // something was
  game.Step(50);
  EXPECT_FALSE(Find("taskHintImage"));
  game.Step(11);
  EXPECT_TRUE(Find("taskHintImage"));
}

TEST(GameManager, TellsHowLongThePauseWas) {
  Game game;
  game.EnterMap();
  engine::Engine::Pause(true);
  game.Step(90);
  engine::Engine::Pause(false);
  bool told = false;
  for (const std::string& line : game.TakeLog()) told = told || line.starts_with("focus2:90.0");
  EXPECT_TRUE(told);
}

TEST(GameManager, CountsTheTimePlayedAcrossStarts) {
  const std::string folder = FreshFolder();
  const auto play = [&] {
    Game game({.data = folder});
    game.EnterMap();
    game.Step(60);
    engine::Engine::Pause(true);  // the end in the background counts nothing twice
    return std::to_string(GlobalDataManater::Instance().OnlineTime);
  };
  support::Apart(play);  // the first end only begins the day
  support::Apart(play);
  const int played = std::stoi(support::Apart(play));  // in two runs
  // Two counted runs of 60 seconds make 120. One more counted minute, from the first run or from a
  // pause counted twice, would make 180 and break the upper bound.
  EXPECT_GE(played, 120);
  EXPECT_LT(played, 150);
}

}  // namespace
