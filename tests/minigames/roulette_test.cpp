/*
 * Sits at the roulette table through its page and compares the texts on it with what the server
 * knows. The tests of RouletteAtTheTable play against a real server and its kept player; most
 * others use a scripted one, which can send answers late, twice or broken. Bets are confirmed by
 * messages, so the tests wait for a text to change before they go on, and they empty the list of
 * sent requests before counting new ones.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/json.h"
#include "minigames/roulette/roulette_controller.h"
#include "player/global_data_manater.h"
#include "tests/support/game.h"
#include "tests/support/kept_player.h"
#include "ui/find_widget.h"

using support::Game;

namespace {

// A widget that does not exist counts as not shown, so a closed page gives false too.
bool Shown(const std::string& widget) {
  const Ref<Object> object = FindWidget(widget);
  return object && object->ActiveInScene();
}
std::string Gold() { return Game::Text("MyAccountText/Count"); }
std::string Stake() { return Game::Text("BetsText/Count"); }

class RouletteAtTheTable : public testing::Test {
 protected:
  RouletteAtTheTable() {
    game_.EnterMap();
    Sit();
  }
  void Sit() {
    Page::Open("roulette");
    // At 00 no bets are taken, so the tests begin with time left. This is called by the
    // constructor, where ASSERT can't be used.
    EXPECT_TRUE(game_.Await([] { return Game::Text("CountDown/Count") != "00"; }));
  }
  // Waits until the stake on the page changes, so the next bet starts from a confirmed one. It
  // can't be used where a bet is expected to be refused.
  void Bet(const std::string& field) {
    const std::string before = Stake();
    game_.Tap(field);
    EXPECT_TRUE(game_.Await([&] { return Stake() != before; }, 20)) << field;
  }
  bool Await(const std::string& gold, const std::string& stake) {
    return game_.Await([&] { return Gold() == gold && Stake() == stake; }, 20);
  }
  // Stakes have already left the kept gold, so they are added again: 70 with three stakes of 10
  // makes 100. Without a list of stakes the gold stands alone.
  int KeptGold() const {  // in the server's book, with what lies on the table
    const engine::Json player = support::KeptPlayer(game_.folder());
    int gold = player["gold"];
    for (const engine::Json& stake : player["memory"].value("stakes", engine::Json::object())) gold += stake.get<int>();
    return gold;
  }
  bool TurnsAgain() {
    // The order matters: the button is there before the wheel turns as well, so asking for it
    // first would end the wait too early.
    return game_.Await([] { return Shown("WinNum"); }, 80) && game_.Await([] { return Shown("ReBetsButton"); });
  }

  Game game_;
};

TEST_F(RouletteAtTheTable, TheGoldTellsNothingBeforeTheBallLiesStill) {
  game_.Tap("ChipView2");
  for (const char* field : {"BetsFrame1/Red", "BetsFrame1/Black", "BetsFrame1/Black"}) Bet(field);
  EXPECT_EQ(Stake(), "30");
  EXPECT_TRUE(game_.Await([] { return Game::Text("BetsFrame1/Black/AllBets") == "20"; }, 10));
  // Takes the bets back: all the gold returns and the player's chips leave the fields.
  game_.Tap("ReBetsButton");
  EXPECT_TRUE(Await("100", "0"));
  EXPECT_FALSE(Shown("BetsFrame1/Black/MyBets"));

  Bet("BetsFrame1/Red");
  Bet("BetsFrame1/0");
  Bet("Bets (12)");
  game_.Tap("RankButton");
  EXPECT_TRUE(game_.Await([] { return Game::Text("MyRank/ID") == Player().m_playerId; }, 5));
  ASSERT_TRUE(game_.Await([] {
    // Checked at each look while waiting, so gold that changes before the number is shown fails
    // the test, even if it is right in the end.
    EXPECT_EQ(Gold(), "70");
    return Shown("WinNum");
  }));
  EXPECT_FALSE(Page::IsOpen("rouletteRank")) << "nobody misses the wheel";
  const std::string number = Game::Text("NumText");
  ASSERT_TRUE(game_.Await([] { return Shown("ReBetsButton"); }));
  EXPECT_EQ(Game::Text("ResultView/Viewport/Content#7"), number);
  EXPECT_EQ(Gold(), std::to_string(KeptGold()));
  EXPECT_EQ(Stake(), "0");
}

TEST_F(RouletteAtTheTable, WhoLeavesWhileTheWheelTurnsHasHisGold) {
  Bet("BetsFrame1/Red");
  EXPECT_EQ(Stake(), "1");
  // The mask is opaque once bets are closed, so he leaves after his stake is settled for the
  // round.
  ASSERT_TRUE(game_.Await([] { return FindWidget("Mask")->GetOrAdd<engine::FadeGroup>()->Alpha() == 1; }));
  game_.Tap("CloseButton");
  game_.Step(1);
  EXPECT_FALSE(Page::IsOpen("roulette"));
  EXPECT_EQ(Player().m_goldNum, KeptGold());
  Sit();
  // Tapped directly, since Bet would wait for a change that must not come.
  game_.Tap("BetsFrame1/Red");
  game_.Step(2);
  EXPECT_EQ(Stake(), "0") << "the wheel still turns for others";
  game_.Tap("CloseButton");
}

TEST_F(RouletteAtTheTable, AfterALostConnectionTheChipsLieWhereTheyLay) {
  Bet("BetsFrame1/Red");
  game_.real().Stop();
  ASSERT_TRUE(game_.Await([] { return Shown("MessageBox(Clone)"); }));
  game_.real().Start();
  game_.Tap("MessageBox(Clone)/Button_ok");
  // Time stands still while the connection is lost; a scale of 1 means that the game goes on.
  ASSERT_TRUE(game_.Await([] { return engine::Time::Scale() == 1; }));
  EXPECT_TRUE(Await("99", "1"));
  Bet("BetsFrame1/Black");
  EXPECT_TRUE(Await("98", "2"));
  ASSERT_TRUE(TurnsAgain());
  EXPECT_EQ(Gold(), std::to_string(KeptGold()));
}

TEST(Roulette, TakesWhatComesTwiceLateOrBroken) {
  Game game({}, Game::Scripted);
  // Here c is the number of players, and G holds the stakes of all: field 1, which is Red, has 40.
  const std::string table = R"({"n":"5","c":2,"t":30,"N":[3,37,5],"G":{"1":{"i":1,"g":40}}})";
  game.script().On("7030", {"a030|$echo|" + table, "a031|$echo|[]"});
  game.EnterMap();
  Page::Open("roulette");
  EXPECT_TRUE(game.Await([] { return Game::Text("BetsFrame1/Red/AllBets") == "40"; }, 20));
  EXPECT_EQ(Game::Text("Players/Count"), "2");
  // A list in place of a table, a table with most of its parts gone, text that isn't JSON, and
  // fields beyond both ends. None of them may change what is shown.
  for (const char* line : {"a030|0|[]", R"(a030|0|{"n":"7"})", "a031|0|x", "a032|0|99|5", "a032|0|-1|5"})
    game.script().Send(line);
  game.Step(1);
  EXPECT_EQ(Game::Text("Players/Count"), "2");

  // The confirmation of the last bet arrives just before the answer to taking the bets back. It
  // belongs to the old chips, so the stake goes from 5 to 0 and not to 9.
  game.script().On("7032", {R"(a031|0|[{"i":1,"g":9}])", "a010|$echo|0|gold|100"});
  game.script().Send(R"(a031|0|[{"i":1,"g":5}])");
  ASSERT_TRUE(game.Await([] { return Stake() == "5"; }, 20));
  game.Tap("ReBetsButton");  // while the last bet is on its way
  game.Step(2);
  EXPECT_EQ(Stake(), "0");

  // The same two lines the other way round: after the answer a confirmation can only mean a new
  // bet, so the stake goes from 9 to 0 and then to 1.
  game.script().On("7032", {"a010|$echo|0|gold|100", R"(a031|0|[{"i":1,"g":1}])"});  // and that to a new bet
  game.script().Send(R"(a031|0|[{"i":2,"g":9}])");
  ASSERT_TRUE(game.Await([] { return Stake() == "9"; }, 20));
  game.Tap("ReBetsButton");
  game.Step(2);
  EXPECT_EQ(Stake(), "1");

  const std::string result = R"(a033|0|[{"i":1,"g":0},{"i":33,"g":0}]|[])";
  game.script().Send(result);
  game.Step(5);
  // The second copy must not start the show again: the button is still there five seconds after it
  // came back.
  game.script().Send(result);
  game.script().Send(R"(a031|0|[{"i":2,"g":10}])");  // confirmed after the wheel turned
  ASSERT_TRUE(game.Await([] { return Shown("WinNum"); }));
  // The table said 5, so this number comes from the fields that the result names.
  EXPECT_EQ(Game::Text("NumText"), "19");
  ASSERT_TRUE(game.Await([] { return Shown("ReBetsButton"); }));
  game.Step(5);
  EXPECT_TRUE(Shown("ReBetsButton"));
  EXPECT_EQ(Stake(), "0");
  game.Tap("CloseButton");
  game.script().Send(result);  // nobody sits there any more
  game.Step(1);
}

TEST(Roulette, NobodyWaitsForWhoIsGone) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  const std::function<void()> ways_out[] = {[&] { game.Tap("CloseButton"); },
                                            [&] { game.script().Send("a010|0|0|scene|3"); }};  // another map
  for (const auto& leave : ways_out) {
    Page::Open("roulette");
    game.Step(1);
    // Opening the page sends requests as well; they are dropped here, so that only the one for
    // leaving is counted. It must go out exactly once, whichever way the page closes.
    game.Sent();
    leave();
    ASSERT_TRUE(game.Await([] { return !Page::IsOpen("roulette"); }));
    game.Step(0.1f);
    EXPECT_EQ(std::ranges::count(game.Sent(), "7030 1"), 1);
  }
}

// Also when the gold gets a digit more or less meanwhile.
TEST(Roulette, AChosenChipStaysWhatItIs) {
  Game game({}, Game::Scripted);
  game.script().On("7030", {R"(a030|$echo|{"n":"5","c":1,"t":30,"N":[5],"G":{}})", "a031|$echo|[]"});
  game.script().On("7031", {"a031|$echo|[]"});
  game.EnterMap();
  game.script().Send("a010|0|0|gold|10050");
  ASSERT_TRUE(game.Await([] { return Player().m_goldNum == 10050; }));
  Page::Open("roulette");
  ASSERT_TRUE(game.Await([] { return Game::Text("CountDown/Count") != "00"; }));
  game.Tap("ChipView2");
  // What the chips are worth depends on the gold: ChipView2 is 10 for who has 100, and 100 for who
  // has 10050. Once chosen, it must stay 100 when the gold falls below 10000 and rises again.
  for (const char* gold : {"10050", "9950", "10050"}) {
    game.script().Send(std::string("a010|0|0|gold|") + gold);
    ASSERT_TRUE(game.Await([&] { return Gold() == gold; }));
    game.Sent();
    game.Tap("BetsFrame1/Red");
    EXPECT_THAT(game.Sent(), testing::Contains("7031 1 100")) << "of " << gold;
  }
}

// A result that names no field is shown all the same.
TEST(Roulette, AnEmptyResultShowsTheNumberOfTheRound) {
  Game game({}, Game::Scripted);
  game.script().On("7030", {R"(a030|$echo|{"n":"5","c":1,"t":30,"N":[5],"G":{}})"});
  game.EnterMap();
  Page::Open("roulette");
  game.Step(1);
  game.script().Send("a033|0|[]|[]");
  // The result gave no number, so the one to show comes with the next table: 9, not the 5 from
  // before.
  game.script().Send(R"(a030|0|{"n":"9","c":1,"t":60,"N":[5,9],"G":{}})");
  ASSERT_TRUE(game.Await([] { return Shown("WinNum"); }));
  EXPECT_EQ(Game::Text("NumText"), "9");
}

TEST(Roulette, TheRankingMarksThePlayersOwnRow) {
  Game game;
  game.EnterMap();
  engine::Json ranks = engine::Json::array();
  for (const std::string& player :
       {std::string("1"), std::string("2"), std::string("3"), std::string("4"), Player().m_playerId, std::string("6")})
    ranks.push_back({{"r", ranks.size() + 1}, {"p", player}, {"g", 10}});
  Page::Open("rouletteRank", {ranks.dump()});
  game.Step(1);
  // The player is fifth of six but marked in row 2, so the rows of this list begin with the
  // fourth.
  for (int row = 1; row <= 3; ++row) EXPECT_EQ(Shown("Content#" + std::to_string(row) + "/MyBG"), row == 2) << row;
  EXPECT_EQ(Game::Text("MyRank/Rank"), "5");
}

TEST(Roulette, ALessonPlaysOneRoundByScript) {
  Game game;
  game.EnterMap();
  Page::Open("roulette");
  RouletteController::Instance->IsInTutorial = true;
  game.Step(1);
  game.Sent();
  game.Tap("ChipView2");
  for (const char* field : {"BetsFrame1/Odd", "BetsFrame1/0", "Bets (7)"}) {
    game.Tap(field);
    game.Step(0.5f);
  }
  EXPECT_EQ(Gold() + " " + Stake(), "70 30");
  game.Step(2);
  // The third tap was on Bets (7), but in the lesson the chip lies on Bets (12), the number that
  // wins below.
  EXPECT_EQ(Game::Text("Bets (12)/MyBets"), "10");
  ASSERT_TRUE(game.Await([] { return Shown("SettlementUI"); }));
  EXPECT_EQ(Game::Text("NumText") + " " + Game::Text("ChangeAmount"), "12 280");
  EXPECT_TRUE(game.Await("Msg_TutorialRouletteFinish"));
  EXPECT_EQ(Gold(), "100") << "the round was a present";
  game.Tap("CloseButton");
  // The list was emptied before the first bet, so this shows that none of the lesson's bets went
  // to the server.
  EXPECT_THAT(game.Sent(), testing::Each(testing::StartsWith("7025")));  // guests pay meanwhile
  EXPECT_EQ(Player().m_goldNum, 100);
}

}  // namespace
