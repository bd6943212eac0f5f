/*
 * Sends whole login lines and daily counter lines through the link and checks what the player, the
 * settings, the bus and the log hold afterwards. LoginLine gives a complete line for an account on
 * map 2, and tests swap single fields by number. Time is the fixture's now, which a test pushes
 * forward by hand; the 500000000 of the login line stands for the moment at which that line is
 * handled.
 */
#include <gmock/gmock.h>

#include <memory>

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "player/achieve_group_data.h"
#include "player/card_collection.h"
#include "player/day_data.h"
#include "player/mail_box.h"
#include "player/region_data.h"
#include "player/t_task_manager.h"
#include "tests/player/player_test.h"
#include "tutorial/tutorial_manager.h"
#include "ui/platform/ad_manager.h"

using engine::Settings;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

TEST_F(PlayerTest, ALoginFillsThePlayer) {
  Handle(LoginLine());
  EXPECT_THAT(Heard("Login"), ElementsAre("Msg_Login(True)"));
  EXPECT_EQ(player.m_userName, "Player");
  EXPECT_EQ(player.m_diamondNum, 100);
  EXPECT_EQ(player.PlayrHeadId(), "4");
  EXPECT_EQ(player.TutorialIndex, 99);
  EXPECT_EQ(Settings::Text("UserAcount_Key"), "account-17");
  // 719 s since the account was made = 1438 game minutes after 11:00.
  EXPECT_EQ(player.m_curHour * 100 + player.m_curMinute, 1058);

  const auto map = player.GetCurMapData();
  EXPECT_EQ(map->CashNum, 5000);
  EXPECT_EQ(map->ProsperityNum, 100);
  EXPECT_EQ(map->OfflineSeconds(), 100);
  EXPECT_EQ(map->ADDoubleBuffData.Seconds(), 30);
  EXPECT_FALSE(player.IsVipEnd());
  ASSERT_EQ(map->RegionDatas.size(), 2u);
  EXPECT_EQ(map->CurrentCapacity, 20);
  EXPECT_EQ(map->CurrentRoomNum, 1);
  EXPECT_EQ(player.GetRegion("bar")->ItemDatas.front().ItemId, "2010101");
  EXPECT_FALSE(player.GetRegion("restaurant"));
  // Task 1 is in the map's tf list and so no longer open, task 2 is left, and task 3 belongs to
  // map 1.
  EXPECT_FALSE(TTaskManager::Instance().Open("1"));
  EXPECT_TRUE(TTaskManager::Instance().Open("2"));
  EXPECT_FALSE(TTaskManager::Instance().Open("3"));
  EXPECT_EQ(map->CurAchieveGroup().GroupId, 21);
  EXPECT_EQ(map->CurAchieveGroup().FinishedNum, 1);
  EXPECT_EQ(map->CurAchieveGroup().AchieveDatas[0].CurValue, 2);

  EXPECT_EQ(player.Today->FreeDiamondTimes, 2);
  EXPECT_EQ(player.Today->RemainFreeAdCount, 5);
  // Key 32005 ends up as "5" here and 33101 as "101" in the next line; 31999 shows up in neither.
  EXPECT_THAT(player.Today->MakeUpDifferenceDic, ElementsAre(std::pair("5", 2)));
  EXPECT_THAT(player.Today->SmallgameTimesDic, ElementsAre(std::pair("101", 1)));
  EXPECT_TRUE(player.HaveManagerOf(ManagerType::adType) && player.HaveManagerOf(ManagerType::offlineType));
  EXPECT_FALSE(player.HaveManagerOf(ManagerType::buildType));
  EXPECT_EQ(player.Cards->CardData.at("11"), 3);
  EXPECT_EQ(player.Cards->CardLvData.size(), 1u);
  EXPECT_EQ(player.Mail->MailList.size(), 1u);
}

TEST_F(PlayerTest, TheAccountIsNeverLogged) {
  Handle(LoginLine());
  EXPECT_THAT(TakeLog(), testing::AllOf(testing::Contains(HasSubstr("login data--userName:Player")),
                                        testing::Each(Not(HasSubstr("account-17")))));
}

TEST_F(PlayerTest, DamagedLoginDataCostOnlyWhatIsDamaged) {
  struct Case {
    const char* name;
    std::vector<std::pair<int, std::string>> changes;
  };
  for (const Case& c : {Case{"gifts, cards and levels are no JSON", {{16, "{"}, {17, "x"}, {18, "[1"}}},
                        Case{"a map without cash", {{12, R"([{"i":"2"}])"}}},
                        Case{"lists and objects swapped", {{11, "[]"}, {13, "[]"}, {14, "[]"}, {19, "{}"}, {20, "[]"}}},
                        Case{"a map id that is a path", {{8, "../2"}}}}) {
    SCOPED_TRACE(c.name);
    // player is a reference to the one instance, so a fresh player has to stand at the same
    // address. Otherwise a case could pass on values left by the one before.
    std::destroy_at(&player);
    std::construct_at(&player);
    Handle(LoginLine(c.changes));
    EXPECT_THAT(Heard("Login"), ElementsAre("Msg_Login(True)"));
    EXPECT_EQ(player.m_diamondNum, 100);
    // "../2" falls back to map 1; damage in the other fields leaves map 2 as it was sent.
    EXPECT_EQ(player.m_mapId, c.changes[0].first == 8 ? "1" : "2");
  }
}

// Six fields are too few although the account is among them: it is not stored and no message goes
// out.
TEST_F(PlayerTest, AShortLoginIsNone) {
  Handle("a002|500000000|0|1|guid|account-17");
  EXPECT_THAT(Heard(), ElementsAre());
  EXPECT_FALSE(link->EnterGame);
  EXPECT_FALSE(Settings::Has("UserAcount_Key"));
}

TEST_F(PlayerTest, ALaterLoginKeepsTheMapsAndTakesTheRestAnew) {
  Handle(LoginLine());
  // Marks the record: a map built anew from the second line would have 5000 again.
  player.GetCurMapData()->CashNum = 7;
  Handle(LoginLine({{9, "300"}, {12, "[" + MapJson("2") + "," + MapJson("3") + "]"}, {16, "{}"}}));
  EXPECT_EQ(player.m_diamondNum, 300);
  EXPECT_EQ(player.GetCurMapData()->CashNum, 7);
  EXPECT_EQ(player.CurMapNum(), 2);
  EXPECT_EQ(player.LastestMapId(), "3");
  EXPECT_FALSE(player.HaveManagerOf(ManagerType::adType));
}

// Two things have to meet: step 3 on map 1 is not enough, nor step 4 on map 2, but step 3 on map 2
// is.
TEST_F(PlayerTest, TheGuidedTutorialStartsOnTheFirstMapOnly) {
  TutorialManager::EnableTutorial = true;
  const std::string beginner = R"({"3":3})";
  Handle(LoginLine({{8, "1"}, {11, beginner}}));
  EXPECT_FALSE(TutorialManager::IsTutorial);
  Handle(LoginLine({{11, R"({"3":4})"}}));
  EXPECT_FALSE(TutorialManager::IsTutorial);
  Handle(LoginLine({{11, beginner}}));
  EXPECT_TRUE(TutorialManager::IsTutorial);
}

TEST_F(PlayerTest, CountersEndWithTheDay) {
  Handle(LoginLine());
  const auto used = [this] {
    return std::vector<int>{player.Today->FreeLotteryTimes,      player.Today->PromotionTimes,
                            player.Today->IsGetPromotionDiamond, player.Today->getDancingGirlCount,
                            player.Today->HornKingTimes,         player.Today->FreeDiamondTimes,
                            player.Today->RemainFreeAdCount,     player.Today->SmallgameTimesDic["101"]};
  };
  // The division drops the part of the day gone by: 500000000 / 86400 = 5787 whole days, so the
  // next midnight is 5788 * 86400 = 500083200.
  constexpr int kMidnight = 500000000 / (24 * 3600) * 24 * 3600 + 24 * 3600;
  const std::string counters = R"("V":{"24":3,"25":2,"27":5,"29":6,"30":100,"31":1,"34":7,"35":3,"33101":1,"x":1}})";
  // Free ads are what remains of six: 3 used leave 3, and a new day shows 6. The other values
  // count up from 0.
  const auto all = ElementsAre(5, 6, 1, 7, 3, 2, 3, 1), none = ElementsAre(0, 0, 0, 0, 0, 0, 6, 0);
  Handle(R"(a019|0|0|{"t":500000000,)" + counters);
  EXPECT_THAT(used(), all);
  EXPECT_EQ(player.Today->PromotionFinishTime, 3700);
  Handle(R"(a019|0|0|{"V":{"29":3}})");
  EXPECT_EQ(player.Today->PromotionTimes, 6);

  now += kMidnight - 500000000 - 10;
  player.UpdateTime();
  EXPECT_THAT(used(), all);
  now += 10;
  player.UpdateTime();
  EXPECT_THAT(used(), none);
  Handle(R"(a019|0|0|{"t":500000000,)" + counters);  // on its way for too long
  EXPECT_THAT(used(), none);

  now += 24 * 3600 - 1;  // the server's clock is a second ahead
  // The line is stamped with the next midnight while the device stands one second before it, so
  // its counters are of a day that has not begun here yet.
  Handle(R"(a019|0|0|{"t":)" + std::to_string(kMidnight + 24 * 3600) + "," + counters);
  EXPECT_THAT(used(), all);
  player.UpdateTime();
  // The device's own midnight must not wipe them, as they already belong to the day that starts
  // now.
  now += 1;
  player.UpdateTime();
  EXPECT_THAT(used(), all);
}

TEST_F(PlayerTest, ReportsTheSecondDayAndTheTimePlayed) {
  engine::NewObject("AdManager")->Add<AdManager>();
  // TakeLog empties the log, so a count covers only the lines since the call before.
  const auto tracked = [this](const char* event) {
    return std::ranges::count_if(TakeLog(), [event](const std::string& line) { return line.ends_with(event); });
  };
  constexpr int kDay = 24 * 3600;
  const auto login = [this](int time) { Handle(LoginLine({{1, std::to_string(time)}})); };
  login(500000000);
  EXPECT_EQ(tracked("TrackSecondDayEvent"), 0);
  login(500000000 + kDay);
  EXPECT_EQ(tracked("TrackSecondDayEvent"), 1);
  login(500000000 + kDay + 5);
  EXPECT_EQ(tracked("TrackSecondDayEvent"), 0);

  now += 100;
  player.UpdateOnlineTime(true);  // no day is stored yet: reported and started anew
  EXPECT_EQ(tracked("Duration_1_5_Min"), 1);
  player.UpdateOnlineTime(false);
  now += 50;
  player.UpdateOnlineTime(true);
  // The call with false starts a new stretch: 50, not the 150 since the last login.
  EXPECT_EQ(Settings::Int("OnlineTime"), 50);
  // The upper end belongs to the lower range: 60 s is still Duration_1_Min, 61 s is not.
  for (const auto& [time, event] : std::map<int, const char*>{
           {60, "Duration_1_Min"}, {61, "Duration_1_5_Min"}, {1800, "Duration_20_30_Min"}, {1801, "Duration_30_Min"}}) {
    player.TrackOnlineTime(time);
    EXPECT_EQ(tracked(event), 1) << time;
  }
}
