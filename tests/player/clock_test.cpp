/*
 * Checks how a player's clock, shifts, income and building times follow the server's time. The
 * fixture logs a player in at 500000000; a test then moves `now` by seconds, puts the game clock
 * where it wants it with SetClock, hands server lines to Handle, and calls UpdateTime or ResetTime
 * before it looks at the regions or at the messages that Heard returns.
 */
#include <gmock/gmock.h>

#include "player/day_data.h"
#include "player/region_data.h"
#include "tests/player/player_test.h"

using testing::ElementsAre;

namespace {

class GameClock : public PlayerTest {
 protected:
  GameClock() { Handle(LoginLine()); }
  void SetClock(int hour, int minute) {
    player.m_curHour = hour;
    player.m_curMinute = minute;
  }
  std::shared_ptr<RegionData> bar() { return player.GetRegion("bar"); }
};

}  // namespace

TEST_F(GameClock, ServerTimeGoesOnWithTheDevices) {
  // Half seconds round to the even side: 1000.5 gives 1000, 1001.5 gives 1002, and 900 - 1002 is
  // -102.
  player.UpdateServerTime(1000);
  now += 0.5;
  EXPECT_EQ(player.GetCurServerTimeStamp(), 1000);
  now += 1;
  EXPECT_EQ(player.GetCurServerTimeStamp(), 1002);
  EXPECT_EQ(player.GetSecondsToFinishTime(900), -102);
  // 59 days after 1 January is 1 March in a year of 365 days, and 3661 seconds are 1:01:01.
  const auto date = GlobalDataManater::GetSpecServerTime(59 * 24 * 3600 + 3661);
  EXPECT_EQ(date.month * 100 + date.day, 301);
  EXPECT_EQ(date.hour * 10000 + date.minute * 100 + date.second, 10101);
  EXPECT_EQ(GlobalDataManater::GetTimeStamp(date), 1262304000 + 59 * 24 * 3600 + 3661);
}

TEST_F(GameClock, AMinuteATick) {
  Handle("a02a|0|499999281");  // the moment at which the account was made
  EXPECT_EQ(player.TotalMinutes(), 11 * 60);
  SetClock(23, 59);
  player.UpdateTime();
  EXPECT_EQ(player.TotalMinutes(), 0);
  now += 392;  // the game stands still
  EXPECT_EQ(player.GetCurMapData()->ADDoubleBuffData.Seconds(), 357);
  EXPECT_EQ(player.MinutesBehind(), 4);
}

TEST_F(GameClock, ThePromotionRunsOut) {
  player.Today->PromotionRemainTime = 5;
  player.UpdateTime();
  EXPECT_EQ(player.Today->PromotionRemainTime, 5);
  player.Today->PromotionTimes = 1;
  player.Today->PromotionFinishTime = 500000000;
  player.UpdateTime();
  EXPECT_LE(player.Today->PromotionRemainTime, 0);
}

TEST_F(GameClock, ShiftsChangeTogetherAndNotTooOften) {
  const auto pass = [this](int hour, int minute) {
    // At a full hour this sets minute -1, which UpdateTime raises to 0, so the clock reaches the
    // hour in the very tick that is tested.
    SetClock(hour, minute - 1);
    Heard();
    player.UpdateTime();
    return Heard("Shift");
  };
  Step(20);
  EXPECT_EQ(bar()->m_curWorkType, WorkType::daytime);
  EXPECT_THAT(pass(20, 0), ElementsAre("Msg_StaffShift(bar,1)", "Msg_StaffShift(nroom_1,1)"));
  // No time has passed since the last change, so 8:00 brings no new shift; ten seconds later it
  // does.
  EXPECT_THAT(pass(8, 0), ElementsAre());
  Step(10);
  EXPECT_THAT(pass(8, 0), ElementsAre("Msg_StaffShift(bar,0)", "Msg_StaffShift(nroom_1,0)"));
  ChangeScene("Level2");  // whatever its time was before, a new scene may change shifts at once
  EXPECT_THAT(pass(20, 0).size(), 2u);
}

TEST_F(GameClock, TheShiftOfARegionThatWasJustMade) {
  struct Case {
    int hour, minute;
    WorkType shift;
  };
  // The day shift holds from 8:00 up to but not including 20:00.
  for (const Case& c : {Case{7, 59, WorkType::night}, Case{8, 0, WorkType::daytime}, Case{19, 59, WorkType::daytime},
                        Case{20, 0, WorkType::night}}) {
    SetClock(c.hour, c.minute);
    const std::string json = RegionJson("201");
    Handle("a022|0|" + json.substr(json.find(':') + 1));
    EXPECT_EQ(bar()->m_curWorkType, c.shift) << c.hour;
  }
}

TEST_F(GameClock, ABuildingThatTakesAShiftOpensWithTheRightOne) {
  SetClock(19, 30);
  const std::string json = RegionJson("202", 500000010);
  Handle("a022|0|" + json.substr(json.find(':') + 1));
  // The building was ordered during the day shift, but the clock at its opening counts; the finish
  // time 500000010 is ten seconds after the login.
  SetClock(20, 30);
  now += 10;
  player.UpdateTime();
  EXPECT_EQ(player.GetRegion("nroom_1")->m_curWorkType, WorkType::night);
}

TEST_F(GameClock, IncomeAndPayOfARegion) {
  EXPECT_EQ(bar()->TotalIncome(), 100);
  EXPECT_EQ(bar()->TotalPay(), 3 * 2.5f * 2);
  EXPECT_EQ(bar()->CurAccepNum(), 4);
  EXPECT_TRUE(bar()->CalEarn(720));
  EXPECT_FALSE(bar()->CalEarn(721));
  EXPECT_EQ(player.GetCurMapData()->ServiceIncome, 100);

  // One guest house of 20 places and one room; guests stay a minute.
  const auto room = player.GetRegion("nroom_1");
  EXPECT_TRUE(room->CalEarn(720)) << "besides what each guest pays";
  room->AddItem("20200", "2010102", 2);
  EXPECT_EQ(room->TotalIncome(), 250 * (20 - 3) * 12);
  // A region with build time left takes no shift and has no income, pay or capacity.
  room->SurplusBuildTime = 1;
  WorkType shift;
  EXPECT_FALSE(room->CalShift(480, shift));
  EXPECT_EQ(room->TotalIncome() + room->TotalPay() + static_cast<float>(room->TotalCapacity()), 0);
}

TEST_F(GameClock, TheDoubledIncomeEndsInTime) {
  Handle("a029|0|2|1|60");
  now += 59;
  EXPECT_FALSE(player.IsVipEnd());
  now += 1;
  EXPECT_TRUE(player.IsVipEnd());
}

TEST_F(GameClock, BuildingGoesOnDuringAPause) {
  const std::string json = RegionJson("203", 500000100);
  Handle("a022|0|" + json.substr(json.find(':') + 1));
  Heard();
  now += 39;
  player.UpdateTime();  // however many of these there were
  // 500000100 - 500000039 is 61: the rest is reckoned from the finish time, so one UpdateTime
  // makes up for 39 seconds.
  EXPECT_EQ(player.GetRegion("parking_area")->SurplusBuildTime, 61);
  now += 1;
  player.ResetTime();
  EXPECT_THAT(Heard("unlock"), ElementsAre("Msg_unlockRegionSuccess(parking_area,60)"));
  now += 60;
  player.ResetTime();
  // A second call after the end must not announce the opening again.
  player.ResetTime();
  EXPECT_THAT(Heard("unlock"), ElementsAre("Msg_unlockRegionSuccess(parking_area,0)"));
}
