/*
 * Tests an event that returns by the calendar and has a map of its own, from its announcement to
 * the mail with the reward. The calendar tests set the player's idea of the server time or pass
 * moments in directly. The play-through moves the server's clock itself, so that both sides agree
 * on the stage, and takes its dates from the ActivityCasino table. Further tests start on map 101
 * and cover being sent home, tasks and their pay, the ranking and the long press.
 */
#include "events/activity.h"

#include <gmock/gmock.h>

#include "events/ui_long_press_event.h"
#include "frame/game_configs.h"
#include "frame/tables/localization_manager.h"
#include "player/activity_data.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "player/requests.h"
#include "player/t_task_manager.h"
#include "rules/activity_calendar.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/left_resort.h"
#include "ui/find_widget.h"
#include "ui/page.h"

using support::Game;
using Stage = Activity::Stage;

namespace {

void SetClock(GlobalDataManater::DateTime date) {
  constexpr int64_t kYear2010 = 1262304000;
  // The player's clock counts from the start of 2010 and takes an int, while GetTimeStamp counts
  // from 1970, hence the difference.
  Player().UpdateServerTime(static_cast<int>(GlobalDataManater::GetTimeStamp(date) - kYear2010));
}

TEST(ActivityCalendar, IsRightAtAnyMoment) {
  Game game({.ads = false});
  game.EnterMap();
  struct Case {
    const char* name;
    GlobalDataManater::DateTime now;
    Stage stage;
    // Hours left until the stage ends.
    int number, hours;
  };
  // The May cases follow one event: 12 hours from 8:00 to the opening at 20:00, 72 hours until the
  // 23rd at 20:00, then 24 of ranking, so that an hour later there is none. The November one has
  // 60 hours left and thus ends on the 3rd at 20:00.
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
    // The clock runs on between setting and reading, so a second or two may be missing.
    EXPECT_NEAR(now.seconds, c.hours * 3600, 2);
  }
  // This moment lies within the 72 open hours, so it is ADVersion alone that makes the stage None.
  SetClock({2027, 5, 21, 0, 0, 0});
  GameConfigs::ADVersion = true;
  EXPECT_EQ(Activity::Now().stage, Stage::None);
}

TEST(ActivityCalendar, AnnouncesOneOfNewYearInTheOldYear) {
  // Stands in for a row of the table, since DatesOf and DatesIn need no more than Int. It opens on
  // 1 January and is announced 24 * 60 minutes before; columns that it lacks read as 0.
  struct NewYear {
    int Int(std::string_view column) const {
      static const std::map<std::string_view, int> kRow = {
          {"open_month_time", 1}, {"open_day_time", 1}, {"warming_times", 24 * 60}, {"persistent_time", 72}};
      const auto cell = kRow.find(column);
      return cell == kRow.end() ? 0 : cell->second;
    }
  };
  const int64_t opens = DatesIn(2027, NewYear()).opens;
  // At -23 hours it is still 31 December, yet the dates must be those of the coming year. 95 is
  // the last whole hour of the 72 open and 24 ranking ones.
  for (const int hours : {-23, 0, 95}) EXPECT_EQ(DatesOf(NewYear(), opens + hours * 3600).opens, opens) << hours;
  // An hour before the announcement the one of the year before still counts.
  EXPECT_LT(DatesOf(NewYear(), opens - 25 * 3600).opens, opens);
}

// The server's clock, too: as many hours as it takes until then.
void GoOnTo(Game& game, int64_t moment) {
  // Dividing rounds down and the added hour leads past the moment: 5400 s away gives 2 hours, and
  // exactly 3600 s gives 2 as well. The clock ends up at most an hour late.
  const int64_t hours = (moment - Player().GetCurServerTimeStamp()) / 3600 + 1;
  Send({"0000", "AddHours||" + std::to_string(hours)});
  ASSERT_TRUE(game.Await([&] { return Player().GetCurServerTimeStamp() > moment; }, 10));
  game.Step(2);
}

ActivityDates NextActivity() {
  const int64_t now = Player().GetCurServerTimeStamp();
  // Looks one day further each time until a row gives dates that are yet to be announced. There is
  // no other way out, so the table needs a row that comes round again.
  for (int64_t day = now;; day += 24 * 3600)
    for (const Row& row : Rows("ActivityCasino"))
      if (const ActivityDates dates = DatesOf(row, day); dates.announced > now) return dates;
}

// From its announcement to the mail with the reward.
TEST(LimitedTimeResort, IsPlayedToItsEnd) {
  Game game({.ads = false, .cheats = true});
  game.EnterMap();
  const ActivityDates dates = NextActivity();
  GoOnTo(game, dates.announced);
  // Looks the dot up anew at each call, because the button is another one after a change of map.
  const auto news = [] { return Find("limitGamble")->Find("RedDot")->ActiveInScene(); };
  EXPECT_TRUE(news());
  game.Tap("limitGamble");
  game.Step(1);
  // Having seen the page is enough to put the dot out.
  EXPECT_FALSE(news());
  game.Tap("GotoActivitySceneBtn");  // too early
  EXPECT_TRUE(Page::IsOpen("UILimitActivityEntrance"));
  GoOnTo(game, dates.opens);
  game.Tap("GotoActivitySceneBtn");
  ASSERT_TRUE(game.Await([] { return Player().m_mapId == "101" && Find("limitGamble"); }, 30));
  game.Step(5);

  Send({"0000", "AddCash||60000"});
  ASSERT_TRUE(game.Await([] { return Player().Activity->ActivityTotalIncome >= 60000; }, 10));
  game.Tap("limitGamble");
  game.Step(1);
  EXPECT_TRUE(news()) << "a reward waits";
  const int diamonds = Player().m_diamondNum;
  // Sent hands over the commands since its last call and forgets them. Called here, it leaves only
  // those of the next taps.
  game.Sent();
  game.Tap("topContent#3/isClickBtn");  // not reached
  game.Tap("topContent#2/isClickBtn");
  ASSERT_TRUE(game.Await([&] { return Player().m_diamondNum == diamonds + 20; }, 10));
  // One command for two taps, so the reward that isn't reached was never asked for.
  EXPECT_THAT(game.Sent(), testing::Contains(testing::StartsWith("706e")).Times(1));
  ASSERT_TRUE(game.Await([] { return Page::IsOpen("UIGetItem"); }, 5));
  game.Step(1);
  game.Tap("ConfirmBtn");
  game.Step(1);
  EXPECT_FALSE(news());
  game.Tap("topContent#2/isClickBtn");  // taken already
  EXPECT_THAT(game.Sent(), testing::Not(testing::Contains(testing::StartsWith("706e"))));

  // Taken before the end, so that the mail with the reward shows as growth.
  const size_t mails = Player().Mail->MailList.size();
  Player().PrevMapId.clear();  // as after a restart
  GoOnTo(game, dates.closes);  // with the page open
  ASSERT_TRUE(game.Await([] { return Player().m_mapId == "2" && Find("limitGamble"); }, 30));
  ASSERT_TRUE(game.Await([&] { return Player().Mail->MailList.size() > mails; }, 10));
  const std::string reward = Player().Mail->MailList.front()->RewardId;
  // Nobody else plays here, so the player comes first and the mail must give what the table has
  // for rank 1.
  EXPECT_EQ(Row("EmailReward", reward).Int("zuan"), Row("ActivityCasinoRank", 1).Int("show_zuan"));
  game.Step(5);
  Page::Close("offlineearnings");
  game.Step(1);
  game.Tap("limitGamble");
  ASSERT_TRUE(game.Await([] { return Game::Text("Own/RankTxt") == "1"; }, 10));
  Page::Close("UILimitGambleRank");

  // The next one begins anew.
  GoOnTo(game, NextActivity().opens);
  Page::Open("selectmapproperty");
  game.Step(1);
  // The map has to be bought again: the button offers to open it, and the sign of a map in use is
  // hidden.
  EXPECT_EQ(Game::Text("Maps#1/selectButton"), UIText("OpenMap"));
  EXPECT_FALSE(FindWidget("Maps#1/greenBackImage")->Active());
}

TEST(LimitedTimeResort, IsNewsUntilItHasClosed) {
  Game game({.ads = false, .cheats = true});
  game.EnterMap();
  const ActivityDates dates = NextActivity();
  // The moments must rise, since GoOnTo moves the clock forward from where the last round left it.
  for (const auto& [moment, news] : {std::pair{dates.announced, true}, {dates.opens, true}, {dates.closes, false}}) {
    GoOnTo(game, moment);
    EXPECT_EQ(Find("limitGamble")->Find("RedDot")->ActiveInScene(), news);
  }
}

TEST(LimitedTimeResort, LetsNobodyStayAfterItsEnd) {
  Game game({.map = "101"});
  game.EnterMap();
  game.Step(2);
  EXPECT_EQ(Player().m_mapId, "101") << "outside of its dates";
  constexpr int kYear = 365 * 24 * 3600;
  // Puts the opening about a year before the next one. The event he entered has thus long closed,
  // and he is taken back to map 2.
  Player().Activity->ActivityOpenTime = static_cast<int>(NextActivity().opens) - kYear + 24 * 3600;
  EXPECT_TRUE(game.Await([] { return Player().m_mapId == "2"; }, 30));
}

TEST(LimitedTimeResort, HasTasksAfterAStartThereAndNoAchievements) {
  Game game({.map = "101", .ads = false});
  game.EnterMap();
  game.Step(1);
  EXPECT_FALSE(TTaskManager::Instance().GetCurrentShowTask().empty());
  EXPECT_FALSE(Find("StarRewards"));
  game.Tap("TaskButton");
  EXPECT_TRUE(Page::IsOpen("UILimitGambleRank"));
  game.Step(1);
  // The value comes as text with a fraction. The page shows it in whole coins with commas, once
  // the message below tells it to read again.
  Player().Activity->GetActivityMyRankData(R"({"r": 1, "v": "1234567890.25"})");
  Fire("Msg_ActivityRanks");
  EXPECT_EQ(Game::Text("Own/CoinTxt"), "1,234,567,890");
}

// There is no page of tasks, so that each reward waits on the screen, one after the other.
TEST(LimitedTimeResort, PaysForEveryTaskThatIsDone) {
  const std::string folder = FreshFolder();
  support::Apart([&] {
    support::LeaveResort(folder, "101", support::Built::Half);
    return std::string();
  });
  // Starts from the folder that LeaveResort was given above, so tasks are already done when the
  // map opens.
  Game game({.data = folder, .map = "101", .ads = false});
  const TTaskManager& tasks = TTaskManager::Instance();
  ASSERT_TRUE(game.Await([] { return Player().m_mapId == "101"; }));
  Fire("Msg_UpdateTaskProgress");  // by an answer that comes before the map stands
  game.EnterMap();
  game.Step(1);
  Page::Close("offlineearnings");
  for (int paid = 0; paid < 3; ++paid) {
    // Read again in each round, because the paid task makes room for another at the front.
    const std::string next = tasks.GetCurrentShowTask().at(0).TaskID;
    game.Step(10);  // he doesn't hurry
    game.Tap("getButton");
    // The task must be closed before the next round, or the same one would be read and tapped
    // twice.
    ASSERT_TRUE(game.Await([&] { return !tasks.Open(next); }, 5)) << paid;
    Fire("Msg_UpdateTaskProgress");  // something is finished before this one has slid out
  }
}

TEST(LimitedTimeResort, TellsAHoldFromATap) {
  Game game;
  game.EnterMap();
  const Ref<UILongPressEvent> press = Find("TaskButton")->GetOrAdd<UILongPressEvent>();
  int holds = 0;
  press->LongPressCallBack = [&holds] { ++holds; };
  press->OnPointerDown({});
  game.Step(0.5f);
  press->OnPointerExit({});
  // If leaving the button didn't end the press, its time would run on here and the hold would
  // still be counted.
  game.Step(1);
  EXPECT_EQ(holds, 0);
  press->OnPointerDown({});
  game.Step(3);
  // Three seconds are one hold; it isn't repeated while the finger stays.
  EXPECT_EQ(holds, 1);
}

}  // namespace
