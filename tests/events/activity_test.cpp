#include "events/activity.h"

#include <gtest/gtest.h>

#include "frame/game_configs.h"
#include "player/global_data_manater.h"
#include "tests/support/game.h"
#include "ui/page.h"

using support::Game;
using Stage = Activity::Stage;

namespace {

void SetClock(GlobalDataManater::DateTime date) {
  constexpr int64_t kYear2010 = 1262304000;
  Player().UpdateServerTime(static_cast<int>(GlobalDataManater::GetTimeStamp(date) - kYear2010));
}

TEST(ActivityCalendar, IsRightAtAnyMoment) {
  app::Options options;
  options.ads = false;
  Game game(options);
  game.EnterMap();
  struct Case {
    const char* name;
    GlobalDataManater::DateTime now;
    Stage stage;
    int number, hours;
  };
  for (const Case& c : {Case{"between two", {2027, 5, 10, 0, 0, 0}, Stage::None, 0, 0},
                        {"announced", {2027, 5, 20, 8, 0, 0}, Stage::Announced, 5, 12},
                        {"opens", {2027, 5, 20, 20, 0, 0}, Stage::Open, 5, 72},
                        {"closed", {2027, 5, 23, 20, 0, 0}, Stage::Ranking, 5, 24},
                        {"over the end of a month", {2027, 11, 1, 8, 0, 0}, Stage::Open, 10, 60},
                        {"over", {2027, 5, 24, 21, 0, 0}, Stage::None, 0, 0}}) {
    SCOPED_TRACE(c.name);
    SetClock(c.now);
    const Activity now = Activity::Now();
    EXPECT_EQ(now.stage, c.stage);
    EXPECT_EQ(now.number, c.number);
    EXPECT_NEAR(now.seconds, c.hours * 3600, 2);
  }
  SetClock({2027, 5, 21, 0, 0, 0});
  GameConfigs::ADVersion = true;
  EXPECT_EQ(Activity::Now().stage, Stage::None);
}

TEST(ActivityBar, LeadsThereAndBack) {
  app::Options options;
  options.ads = false;
  Game game(options);
  game.EnterMap();
  SetClock({2027, 5, 20, 12, 0, 0});
  game.Step(2);
  game.Tap("limitGamble");
  game.Step(1);
  game.Tap("GotoActivitySceneBtn");  // too early
  EXPECT_TRUE(Page::IsOpen("UILimitActivityEntrance"));
  SetClock({2027, 5, 20, 20, 1, 0});
  game.Step(1);
  game.Tap("GotoActivitySceneBtn");
  ASSERT_TRUE(game.Await([] { return Player().m_mapId == "101" && Find("limitGamble"); }, 30));
  EXPECT_EQ(Player().ActivityId, 5);
  Player().PrevMapId.clear();  // as after a restart
  game.Step(5);
  SetClock({2027, 5, 23, 20, 0, 1});
  EXPECT_TRUE(game.Await([] { return Player().m_mapId == "2"; }, 10));
}

}  // namespace
