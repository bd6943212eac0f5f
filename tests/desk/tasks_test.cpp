/*
 * Plays tasks up to their payment, with films and without. DoFirst is the common start: it follows
 * the first shown task to its place, upgrades there and waits until taskFinishHint opens. From
 * there the tests differ in how the task is paid: on the page of tasks or by a film for twice the
 * amount. One test feeds in the server's message instead.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "player/t_task_manager.h"
#include "tests/support/game.h"
#include "ui/find_widget.h"
#include "ui/finger.h"
#include "ui/page.h"
#include "ui/page_frame.h"

using support::Game;
using testing::AllOf;
using testing::Contains;
using testing::Not;

namespace {

// Until its end is announced.
TTask DoFirst(Game& game) {
  game.EnterMap();
  game.Step(2);
  // Kept as a copy, since the tests still compare with it after the task is paid.
  const TTask first = TTaskManager::Instance().GetCurrentShowTask().at(0);
  game.Tap("TaskButton");
  game.Step(1);
  game.Tap("taskMessageItem/leaveForButton");
  game.Step(1);
  game.Tap("levelUpButton");
  EXPECT_TRUE(game.Await([] { return Page::IsOpen("taskFinishHint"); }));
  // Empties the record of requests, so that callers find only what they cause themselves.
  game.Sent();
  return first;
}

TEST(Tasks, LeadToTheirPlaceAndPayOnceDone) {
  Game game;
  const TTaskManager& tasks = TTaskManager::Instance();
  const TTask first = DoFirst(game);
  // With films the hint goes away by itself within these five seconds, but the task stays open
  // until it is claimed.
  game.Step(5);
  EXPECT_FALSE(Page::IsOpen("taskFinishHint"));
  game.Tap("GoodsProperty/Panel/closeBtn");
  game.Step(1);

  const double cash = GlobalDataManater::Instance().GetCurMapData()->CashNum;
  game.Tap("TaskButton");
  game.Step(1);
  EXPECT_TRUE(tasks.Open(first.TaskID));
  game.Sent();
  game.Tap("taskMessageItem/leaveForButton");
  ASSERT_TRUE(game.Await([&] { return !tasks.Open(first.TaskID); }, 5));
  // The last number is the multiple to be paid: 1 here, 2 after a film.
  EXPECT_THAT(game.Sent(), Contains("702c " + first.TaskID + " 1"));
  game.Step(3);
  // A lower bound, because other income may arrive during the steps in between.
  EXPECT_GE(GlobalDataManater::Instance().GetCurMapData()->CashNum, cash + first.reward);
  EXPECT_NE(Game::Text("taskMessageItem/describeText"), first.Caption);
  Page::Close("TaskManagement");
  game.Step(2);
  EXPECT_FALSE(Pointing::IsShowingFinger()) << "the way here is known by now";
}

TEST(Tasks, WaitForTheirPlayerWhereThereAreNoFilms) {
  Game game({.ads = false});
  const TTask first = DoFirst(game);
  game.Tap("GoodsProperty/Panel/closeBtn");
  // Ten seconds don't close the hint here: the tap below still needs its button.
  game.Step(10);
  game.Tap("taskFinishHint/Panel/closeBtn");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("taskFinishHint"));
  EXPECT_TRUE(TTaskManager::Instance().Open(first.TaskID)) << "the page of tasks pays, too";
}

TEST(Tasks, AreNotAnnouncedOverTheirPage) {
  Game game({.ads = false});
  DoFirst(game);
  game.Tap("GoodsProperty/Panel/closeBtn");
  game.Step(1);
  // Finishes another task while the first is unpaid, so that two of them wait to be announced.
  Page::Open("GoodsProperty", {"black_jack", 2050101});
  game.Step(1);
  game.Tap("levelUpButton");  // the second task
  game.Step(2);
  game.Tap("GoodsProperty/Panel/closeBtn");
  game.Step(1);
  // Asks for an active panel, not just an open page, since the hint may be hidden and come back
  // later.
  const auto announced = [] {
    const Ref<Object> notice = FindWidget("taskFinishHint/Panel");
    return notice && notice->Active();
  };
  const auto claim_first = [&] {
    game.Tap("TaskButton");
    game.Step(1);
    EXPECT_FALSE(announced());
    game.Tap("taskMessageItem/leaveForButton");
    game.Step(2);
    EXPECT_FALSE(announced());
    Page::Close("taskmanagement");
    game.Step(1);
  };
  EXPECT_TRUE(announced());
  claim_first();
  EXPECT_TRUE(announced()) << "the second one waits for its player";
  claim_first();
  EXPECT_FALSE(announced()) << "both are paid";
}

// The time of the hint doesn't run out while it is covered: it outlasts five seconds below the
// other page and two more after that, and is gone four seconds later.
TEST(Tasks, AreAnnouncedOnceNothingLiesOverIt) {
  Game game;
  game.EnterMap();
  ASSERT_TRUE(Page::Open("taskFinishHint", {"1"}));
  ASSERT_TRUE(Page::Open("offlineearnings"));
  game.Step(5);
  Find("offlineearnings")->Get<Page>()->Close();
  game.Step(2);
  EXPECT_TRUE(Page::IsOpen("taskFinishHint"));
  game.Step(4);
  EXPECT_FALSE(Page::IsOpen("taskFinishHint"));
}

// Where the request has another id.
TEST(Tasks, LeaveThePageOfAnActivityOncePaid) {
  Game game({.map = "101"});
  game.EnterMap();
  Page::Open("taskmanagement");
  game.Step(1);
  const TTask first = TTaskManager::Instance().GetCurrentShowTask().at(0);
  EXPECT_EQ(Game::Text("taskMessageItem/describeText"), first.Caption);
  SocketManager::instance->AddMessage("a069\r0\r[\"" + first.TaskID + "\"]");
  game.Step(0.1f);
  EXPECT_NE(Game::Text("taskMessageItem/describeText"), first.Caption);
}

TEST(Tasks, PayTwiceForAFilm) {
  Game game;
  const TTask first = DoFirst(game);
  game.Step(1);
  game.Tap("boubleGetButton");  // the film lasts longer than the news
  ASSERT_TRUE(game.Await([&] { return !TTaskManager::Instance().Open(first.TaskID); }, 10));
  // The page has to be closing but not yet gone, or its button could not be found for the late
  // click.
  ASSERT_TRUE(game.Await([] { return PageFrame::Find("taskFinishHint")->Closing(); }, 1));
  FindWidget("taskFinishHint/Panel/Buttons/getButton")->Get<engine::Button>()->Click();  // it still slides out
  game.Step(1);
  EXPECT_THAT(game.Sent(),
              AllOf(Contains("702c " + first.TaskID + " 2"), Not(Contains("702c " + first.TaskID + " 1"))));
}

}  // namespace
