/*
 * Checks that the cash counter agrees with what the scripted server says, whatever happens between
 * the answer and the end of the flight. An answer changes the player's data first; FlyReward then
 * lets the counter catch up. Tests therefore await the new total before they start a flight, and
 * watch the shown number in small steps afterwards. Others cover unanswered and refused requests,
 * answers for a map already left, and floods of messages.
 */
#include "ui/main_screen/money.h"

#include <gmock/gmock.h>

#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "ui/page.h"

using support::Game;

namespace {

// What the main screen shows of rewards that the server pays, or doesn't.
class Rewards : public testing::Test {
 protected:
  Rewards() : game({}, Game::Scripted) {
    game.EnterMap();
    support::NobodyComes();
    game.Step(1);
  }
  // The server names the new total, not the gain: Cash(9000) means the map now has 9000.
  static std::string Cash(int total) { return "a020|28716|2|" + std::to_string(total) + "|0|0|0|20|0"; }
  // Settled and pending cash together. It follows an answer at once, while the counter may lag
  // behind until the flight lands.
  static float Total(const char* map) {
    const auto data = GlobalDataManater::Instance().GetMapData(map);
    return data->CashNum + data->TempCash;
  }
  // Steps on while the counter stays between these, and goes up only.
  void Watch(float seconds, double least, double most) {
    // Starting from least makes the first reading obey the lower bound too. A failed ASSERT leaves
    // only this function, so the calling test goes on.
    double before = least;
    for (float passed = 0; passed < seconds; passed += 0.04f) {
      game.Step(0.04f);
      const double shown = ShownMoney(Money::Cash);
      ASSERT_GE(shown, before);
      ASSERT_LE(shown, most);
      before = shown;
    }
  }
  Game game;
};

TEST_F(Rewards, TenAtOnceEndOnWhatTheServerSaid) {
  const int before = static_cast<int>(ShownMoney(Money::Cash));
  for (int round = 0; round < 2; ++round) {
    const int from = before + 1000 * round;
    // The ten totals climb by 100 up to from + 1000, so the last one is the final amount. The
    // second round starts from the first one's end and would expose a leftover.
    for (int i = 1; i <= 10; ++i) game.script().Send(Cash(from + 100 * i));
    ASSERT_TRUE(game.Await([&] { return Total("2") == from + 1000; }));
    for (int i = 0; i < 10; ++i) {
      FlyReward(Money::Cash);
      Watch(0.1f, from, from + 1000);
    }
    Watch(3, from, from + 1000);
    EXPECT_EQ(ShownMoney(Money::Cash), from + 1000);
  }
}

TEST_F(Rewards, WhatIsSpentMeanwhileIsGoneAtOnce) {
  for (const float landed : {0.0f, 1.2f}) {  // still in the air, or rolling
    game.script().Send(Cash(9000));
    ASSERT_TRUE(game.Await([] { return Total("2") == 9000; }));
    FlyReward(Money::Cash);
    game.Step(landed);
    // The total drops to 40 while 9000 is still being shown or on its way. Watch allows at most 40
    // from its first reading, 0.04 s later, so the counter may not roll down.
    game.script().Send("a020|28706|2|40|0|0|0|20|0");
    ASSERT_TRUE(game.Await([] { return Total("2") == 40; }));
    Watch(3, 0, 40);
    EXPECT_EQ(ShownMoney(Money::Cash), 40);
  }
}

TEST_F(Rewards, AHeldOneWaitsForItsPage) {
  const double before = ShownMoney(Money::Cash);
  game.script().Send(Cash(9000));
  ASSERT_TRUE(game.Await([] { return Total("2") == 9000; }));
  HoldReward(Money::Cash, 4.5f);
  // Equal bounds mean the counter may not move at all while the reward is held, although the data
  // already has 9000.
  Watch(2.5f, before, before);
  FlyReward(Money::Cash);
  Watch(3, before, 9000);
  EXPECT_EQ(ShownMoney(Money::Cash), 9000);
}

TEST_F(Rewards, AMissingAnswerBlocksNothingForEver) {
  Send({"702c", "1", "1"});
  // The wait for an answer must outlast 15 seconds but be given up by 21, or a lost answer would
  // block the request for good.
  game.Step(15);
  EXPECT_TRUE(Awaiting("702c"));
  game.Step(6);
  EXPECT_FALSE(Awaiting("702c"));
  Send({"702c", "2", "1"});
  EXPECT_TRUE(Awaiting("702c"));
  game.script().Send(Cash(5000));
  // The duplicate must not upset the count of what is awaited.
  game.script().Send(Cash(5000));  // comes twice
  ASSERT_TRUE(game.Await([] { return !Awaiting("702c"); }));
  game.Sent();
  game.script().Close();
  std::vector<std::string> sent;
  ASSERT_TRUE(game.Await([&] { return !(sent = game.Sent()).empty(); }));
  // After the connection closes, 7000 has to be the only thing sent, so neither 702c request is
  // repeated.
  EXPECT_THAT(sent, testing::ElementsAre("7000"));
}

TEST_F(Rewards, AnAnswerAfterTheMapChangedStaysWithItsMap) {
  const GlobalDataManater& player = GlobalDataManater::Instance();
  game.script().On("702d", {"a010|$echo|0|scene|3"});
  Send({"702c", "1", "1"});
  game.script().Send(
      R"(a021|0|{"i":"3","g":700,"o":0,"mo":20,"p":0,"s":0,"sr":[],"gb":0,"t":0,"B":{},"tf":["31"],"A":{}})");
  // Waits for the data and the new screen, since the answers below must arrive when map 3 is fully
  // current. They belong to map 2, so the counter stays at 700 and map 3 gets no task or region
  // from them.
  ASSERT_TRUE(game.Await([&] { return player.m_mapId == "3" && Find("greenBackSumText"); }));
  game.Step(3);
  game.script().Send(Cash(5300));
  game.script().Send(R"(a027|28716|["1"])");
  game.script().Send(R"(a022|28753|{"i":"203","s":1,"dc":0,"nc":0,"bt":0,"F":{}})");
  ASSERT_TRUE(game.Await([&] { return player.GetMapData("2")->ContrainRegion("203"); }));
  game.Step(2);
  EXPECT_EQ(ShownMoney(Money::Cash), 700);
  EXPECT_EQ(Total("2"), 5300);
  EXPECT_THAT(*player.GetMapData("2")->FinishTasks, testing::ElementsAre("1"));
  EXPECT_THAT(*player.GetMapData("3")->FinishTasks, testing::ElementsAre("31"));
  EXPECT_FALSE(player.GetMapData("3")->ContrainRegion("203"));
}

TEST_F(Rewards, HoweverMuchAServerSendsTheScreenShowsWhatItHasRoomFor) {
  for (int often = 0; often < 200; ++often) {
    game.script().Send(R"(a03a|0|{"101":2})");
    game.script().Send("a036|0|5");
  }
  // Of 200 messages of either kind, ten boxes and 40 children of Balance are the most that stay on
  // the screen.
  ASSERT_TRUE(game.Await([] { return Page::IsOpen("OpenBoxParent"); }));
  game.Step(0.5f);
  EXPECT_EQ(Find("FunctionInterface")->GetAllInChildren("OpenBoxParent").size(), 10u);
  EXPECT_EQ(Find("Balance")->ChildCount(), 40);
}

TEST_F(Rewards, ARefusedOneDoesNotFly) {
  game.script().On("7055", {"a000|CLAIMED_ALREADY", "aaaa|$echo"});
  game.script().Send(R"(a056|0|0|{"V":{"1":999,"2":999,"3":999,"4":999}})");
  ASSERT_TRUE(game.Await("Msg_UpdateAchieveData"));
  Page::Open("AccomplishTaskPage");
  game.Step(1);
  game.Sent();
  game.Tap("Achievements#1/getButton");
  EXPECT_THAT(game.Sent(), testing::ElementsAre(testing::StartsWith("7055")));
  // Once the refusal has ended the wait, none of the three flights may have been started.
  ASSERT_TRUE(game.Await([] { return !Awaiting("7055"); }, 15));
  game.Step(0.2f);
  for (const char* flight : {"EffectInit0", "EffectInit1", "EffectInit2"}) EXPECT_FALSE(Find(flight)) << flight;
}

}  // namespace
