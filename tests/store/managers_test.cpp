/*
 * Plays the page on which managers are hired, with scripted answers in place of the real server's.
 * The page is judged by its texts and its button, the office by the number of EManagerAction
 * components below NPCParent.
 */
#include <gtest/gtest.h>

#include "engine/ui.h"
#include "frame/tables/localization_manager.h"
#include "store/general_manager.h"
#include "tests/support/game.h"
#include "ui/page.h"

using support::Game;

namespace {

constexpr const char* kBoard = "informationBoardTf/Lines/exp";

size_t InTheOffice() { return Find("NPCParent")->GetAllInChildren("EManagerAction").size(); }
bool ForHire() { return Find("EmployButton")->Get<engine::Button>()->Interactable(); }

TEST(Managers, TellAboutThemselvesAndAreHiredOnce) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  ASSERT_TRUE(Page::Open("recruitingManagerPage"));
  game.Step(1);
  game.Tap("rightButton");
  game.Tap("rightButton");  // on the way already
  game.Step(0.6f);
  // A text that is only the beginning of another compares as less, so this holds while letters are
  // still missing.
  EXPECT_LT(Game::Text(kBoard), GeneralManager(ManagerType::adType).Says("exp"));  // letter by letter
  game.Step(3);
  EXPECT_EQ(Game::Text(kBoard), GeneralManager(ManagerType::adType).Says("exp"));
  EXPECT_TRUE(ForHire());
  EXPECT_EQ(InTheOffice(), 1U) << "the manager of the house";
  // Nobody tapped the button: the server's line alone has to turn the page and the office over.
  game.script().Send(R"(a014|0|0|{"T":"43","h":[2]})");
  ASSERT_TRUE(game.Await([] { return !ForHire(); }));
  EXPECT_FALSE(Find("informationBoardTf"));
  EXPECT_EQ(InTheOffice(), 2U);
  EXPECT_EQ(Game::Text("EmployButton"), UIText("Hired"));
  game.Tap("leftButton");
  game.Step(1);
  // Only the manager who was hired is blocked; the one beside him can still be had.
  EXPECT_TRUE(ForHire());
}

TEST(Managers, PromiseWhatTheTablesSay) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  EXPECT_NE(GeneralManager(ManagerType::buildType).Says("des").find("20%"), std::string::npos);
  EXPECT_NE(GeneralManager(ManagerType::offlineType).Says("des").find("4"), std::string::npos);
}

}  // namespace
