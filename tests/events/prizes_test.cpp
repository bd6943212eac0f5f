/*
 * Plays through the wheel, the promotion and the horn by tapping their buttons and letting game
 * time pass. The first test scripts the server, so that it can refuse a turn and set the prize;
 * the others take the game's usual one. Player data and the money on the screen are checked apart,
 * because a prize can be booked before it is shown.
 */
#include <gmock/gmock.h>

#include "engine/ui.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/horn_data.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"

using support::Game;
using testing::ElementsAre;

namespace {

// Counts from its construction on, so it has to exist before the tap whose message it should hear.
// The handler keeps this, so the object must stay where it is.
struct Tips final : MsgListener {
  Tips() {
    On("Msg_Tips", [this](const Values&) { ++heard; });
  }
  int heard = 0;
};

void WatchFilm(Game& game, const char* button) {
  game.Tap(button);
  // Lets the film run to its end and the answer come in before the test looks.
  game.Step(4);
}

TEST(Wheel, ThePrizeShowsWhenItStandsStill) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  support::NobodyComes();
  game.Step(1);
  const double cash = ShownMoney(Money::Cash);
  std::atomic<bool> refuses = false;
  // The beginning of an object in JSON. Each answer below adds its own rest with the closing
  // brackets.
  const std::string today = R"(a019|$echo|0|{"t":)" + std::to_string(Player().GetCurServerTimeStamp());
  // The third field tells the requests apart: 3 comes from the film, 1 from the turn itself. A
  // turn brings the new sum of 6000, which the test expects to be 1000 above the old one.
  game.script().On("7100", [&](const auto& request) -> server::ScriptedServer::Lines {
    if (request.at(2) == "3") return {today + R"(,"V":{"28":1}})"};
    if (refuses) return {"a000|NO_SPIN_READY", "aaaa|$echo"};
    return {today + R"(,"V":{"27":1,"28":0}})", "a100|$echo|5", "a020|$echo|2|6000|0|0|0|20|0"};
  });
  game.Tap("LuckyWheelrButton");
  game.Step(1);
  WatchFilm(game, "watchBtn");
  refuses = true;
  const Tips tips;
  game.Tap("Turn");
  // The refusal is told once and must leave the wheel usable, since the same button is tapped
  // again below.
  EXPECT_TRUE(game.Await([&] { return tips.heard == 1; }, 5));
  game.Step(1);
  refuses = false;
  game.Sent();
  game.Tap("Turn");
  game.Step(4);
  // The prize is in the data already, but set aside in TempCash while the wheel turns. The sum on
  // the screen must not give it away.
  EXPECT_EQ(Player().GetCurMapData()->TempCash, 1000);
  EXPECT_EQ(ShownMoney(Money::Cash), cash);
  for (const char* button : {"Turn", "closeBtn"})  // neither can lose the prize
    Widgets(Find("RotaryTable")).Named(button)->GetInChildren<engine::Button>(true)->Click();
  game.Step(4);
  EXPECT_TRUE(Page::IsOpen("RotaryTable"));
  EXPECT_EQ(ShownMoney(Money::Cash), cash + 1000);
  // The list was emptied before the turn that counts. A single command therefore shows that the
  // clicks on the turning wheel asked for no second prize.
  EXPECT_THAT(game.Sent(), ElementsAre("7100 1 1"));
}

TEST(Wheel, WithoutAdsTheOneForDiamondsLiesOnTop) {
  app::Options options;
  options.ads = false;
  Game game(options);
  game.EnterMap();
  game.Step(2);
  game.Tap("LuckyWheelrButton");
  game.Step(1);
  game.Tap("buyButton");
  EXPECT_TRUE(game.Await([] { return Player().m_diamondNum == 50; }, 5));
  game.Step(6);
  // Closes what the win put on top. The wheel beneath stays and needs a tap of its own.
  game.Tap("closeBtn");
  game.Step(1);
  EXPECT_TRUE(Page::IsOpen("RotaryTable"));
  game.Tap("closeBtn");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("RotaryTable"));

  // Without diamonds the same button leads to the shop instead of a turn.
  Player().m_diamondNum = 0;
  game.Tap("LuckyWheelrButton");
  game.Step(1);
  game.Tap("buyButton");
  game.Step(1);
  EXPECT_TRUE(Page::IsOpen("Shop"));
}

TEST(Promotion, SixFilmsAndThenDiamonds) {
  Game game;
  game.EnterMap();
  game.Step(2);
  game.Tap("SalesPromotionButton");
  game.Step(1);
  for (int step = 1; step <= 6; ++step) {
    // The diamonds stay locked through all six films: before the sixth, five are counted and the
    // button is still off.
    EXPECT_FALSE(Widgets(Find("SalesPromotion")).Named("Diamond")->Get<engine::Button>()->Interactable());
    WatchFilm(game, "WatchBtn");
    EXPECT_EQ(Player().Today->PromotionTimes, step);
    // Each film sets the hour anew, not on top of what was left.
    EXPECT_NEAR(Player().Today->PromotionRemainTime, 3600, 10);
  }
  game.Tap("Diamond");
  game.Step(3);
  EXPECT_EQ(ShownMoney(Money::Diamonds), 130);
  EXPECT_TRUE(Player().Today->IsGetPromotionDiamond);
  EXPECT_FALSE(Widgets(Find("SalesPromotion")).Named("Diamond")->Get<engine::Button>()->Interactable()) << "once";
  // Takes half of the hour away. The next film must lead back to 3600, not to 5400, and the count
  // stays at its highest, 6.
  Player().Today->PromotionFinishTime -= 1800;
  WatchFilm(game, "WatchBtn");  // the hour begins anew
  EXPECT_EQ(Player().Today->PromotionTimes, 6);
  EXPECT_NEAR(Player().Today->PromotionRemainTime, 3600, 10);
  game.Tap("closeBtn");
  game.Step(1);
  EXPECT_EQ(game.Text("salesPromotionText"), "+60%");
}

TEST(Horn, OnceFilledItCallsGuestsAgain) {
  Game game;
  game.EnterMap();
  game.Step(2);
  // The horn's button is awaited only after the map has a star.
  Player().GetCurMapData()->StarNum = 1;
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Find("HornButton")); }, 10));
  Player().Horn->HornClickCount = 10;  // used up
  game.Tap("HornButton");
  game.Step(1);
  ASSERT_TRUE(Page::IsOpen("HornOffer"));
  game.Tap("hornRightButton");
  EXPECT_TRUE(game.Await([] { return !Page::IsOpen("HornOffer"); }, 5));
  // Filling the horn is paid for in diamonds, and 90 are left.
  EXPECT_EQ(Player().m_diamondNum, 90);
  game.Tap("HornButton");
  game.Step(1);
  // With clicks to spare the tap calls guests and makes no offer.
  EXPECT_FALSE(Page::IsOpen("HornOffer"));
}

}  // namespace
