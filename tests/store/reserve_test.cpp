/*
 * Checks the page of the gold reserve against scripted answers. MapIs sets cash, stars and stored
 * gold by a line from the server, Open then shows the page, and the tests tap its two buttons and
 * look at which requests went out.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "ui/page.h"

using support::Game;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

bool CanTap(const std::string& widget) { return Find(widget)->Get<engine::Button>()->Interactable(); }

class Reserve : public testing::Test {
 protected:
  Reserve() : game({}, Game::Scripted) { game.EnterMap(); }

  void MapIs(const std::string& cash, int stars, int gold) {
    game.script().Send("a020|0|2|" + cash + "|7|66|" + std::to_string(stars) + "|66|" + std::to_string(gold));
    // The line arrives while frames run, so the page must not be opened before the values can be
    // read back.
    ASSERT_TRUE(game.Await([=] {
      const auto map = Player().GetCurMapData();
      return map->StarNum == stars && map->ChestGoldNum == gold;
    }));
    game.Step(3);
  }
  void Open() {
    ASSERT_TRUE(Page::Open("goldReservesPage"));
    game.Step(1);
    // Throws away the requests so far, so a test sees only its own.
    game.Sent();
  }

  Game game;
};

TEST_F(Reserve, ShowsWhatCashIsWorthAndNeedsFiveStars) {
  MapIs("612345.67", 4, 0);
  Open();
  EXPECT_EQ(Game::Text("greenBackTx"), "612,345.7");
  // 612,345.67 / 50,000 = 12.2, of which 12 is shown.
  EXPECT_EQ(Game::Text("shiftGoldTx"), "12");
  EXPECT_THAT(Game::Text("Into"), StartsWith("50,000"));
  EXPECT_FALSE(CanTap("extractButton"));
  EXPECT_FALSE(CanTap("exchangeButton"));
}

TEST_F(Reserve, IsFilledWithCashAndEmptiedForAFilm) {
  MapIs("2500", 5, 0);
  Open();
  game.script().On("7027", {"a000|NOT_ENOUGH_CASH", "aaaa|$echo"});
  game.Tap("exchangeButton");
  game.Step(1);
  ASSERT_TRUE(game.Await([] { return CanTap("exchangeButton"); })) << "it was refused";
  // Laid out as in MapIs: cash 500, five stars and 2 gold in reserve.
  game.script().On("7027", {"a020|$echo|2|500|7|66|5|66|2"});
  game.Tap("exchangeButton");
  ASSERT_TRUE(game.Await([] { return CanTap("extractButton"); }));
  game.Step(1);
  EXPECT_FALSE(CanTap("exchangeButton"));
  EXPECT_THAT(game.Sent(), ElementsAre("7027 ", "7027 "));

  Player().m_dicManagerData = {{ManagerType::adType, true}};  // no film needed
  game.Tap("extractButton");
  game.script().Close();  // the answer is lost
  // Scripted only after the connection was closed, so the gold can come only if the game asks
  // again by itself.
  game.script().On("7026", {"a010|$echo|0|gold|102", "a020|$echo|2|500|7|66|5|66|0"});
  ASSERT_TRUE(game.Await([] { return Player().m_goldNum == 102; }));
  EXPECT_EQ(Game::Text("haveReservesGoldTx"), "0");
}

}  // namespace
