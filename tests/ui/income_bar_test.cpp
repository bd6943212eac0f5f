/*
 * Checks the bars that rise over a guest and ask the server for his payment. The server is
 * scripted, so the test sees each request through Sent and fires the answers itself, late, twice
 * or not at all.
 */
#include "ui/income_bar.h"

#include <gmock/gmock.h>

#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"

using support::Game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* kTable = "203";

class IncomeBarTest : public testing::Test {
 protected:
  IncomeBarTest() : game({}, Game::Scripted) {
    game.EnterMap();
    // Guests of the game's own would bring bars and requests that upset the counts.
    support::NobodyComes();
    guest = engine::NewObject("custom1");
    game.Step(1);
    // Sent hands over what came since the last call; this one throws away the requests made on
    // entering.
    game.Sent();
  }
  // The numbers that rise at present.
  static std::vector<std::string> Amounts() {
    // Bars still waiting for an answer have their Amount hidden and are left out.
    std::vector<std::string> amounts;
    for (const Ref<Object>& bar : Find("progressBarParent")->Children())
      if (const Ref<Object> amount = bar->Find("Amount"); amount->ActiveInScene())
        amounts.push_back(amount->Get<engine::Text>()->GetText());
    return amounts;
  }
  static int Bars() { return Find("progressBarParent")->ChildCount(); }
  static void Answer(float amount, int index) { Fire("Msg_immediaIncomeSuccess", {kTable, amount, index}); }

  Game game;
  Ref<Object> guest;
};

TEST_F(IncomeBarTest, EachShowsItsOwnAnswer) {
  ShowIncomeBar({.over = guest, .seconds = 1, .area = kTable});
  ShowIncomeBar({.over = guest, .seconds = 1, .area = kTable});
  game.Step(0.9f);
  EXPECT_THAT(game.Sent(), IsEmpty());
  game.Step(0.3f);
  // The last number tells the two requests apart, and the answer brings it back.
  EXPECT_THAT(game.Sent(), ElementsAre("7025 203 1", "7025 203 2"));
  // A float above 16,777,216 holds even numbers only; this one is even, so all eight digits must
  // appear.
  Answer(32'249'522, 2);
  Answer(99, 2);  // comes twice
  Answer(99, 7);  // nobody asked
  game.Step(0.5f);
  EXPECT_THAT(Amounts(), ElementsAre("32249522"));
  game.Step(3);  // the other answer never comes
  EXPECT_EQ(Bars(), 0);
  Answer(7, 1);
  game.Step(1);
  EXPECT_THAT(Amounts(), IsEmpty());
}

TEST_F(IncomeBarTest, AsksOnlyForThoseWhoMayEnter) {
  const std::string counter = "201";
  for (const bool may : {true, false})
    ShowIncomeBar({.over = guest, .seconds = 0.5f, .area = counter, .may_enter = [may] { return may; }});
  ShowIncomeBar({.over = guest, .seconds = 0.5f});  // earns nothing
  game.Step(0.7f);
  // Three bars, one request: the second may not enter and the third has no area.
  EXPECT_EQ(game.Sent().size(), 1);
  EXPECT_EQ(Bars(), 2);
  game.Step(3);
  EXPECT_EQ(Bars(), 0);
}

TEST_F(IncomeBarTest, GoesWithItsGuest) {
  ShowIncomeBar({.over = guest, .seconds = 1, .area = kTable, .may_enter = [g = guest] { return g->Active(); }});
  game.Step(0.5f);
  // Halfway through the second, so the bar must go before it asks.
  Destroy(guest);
  game.Step(2);
  EXPECT_EQ(Bars(), 0);
  EXPECT_THAT(game.Sent(), IsEmpty());
}

}  // namespace
