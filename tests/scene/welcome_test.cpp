/*
 * Plays a player's return against a scripted server and checks the window with the offline
 * earnings, the ways to multiply them and the page that greets afterwards; two more tests cover
 * staff who left and the lines of the daily balance. Return() has to come before a test touches
 * the window: it waits for the login, sends the server's report, enters the map and waits for the
 * window to open. It also empties the record of requests, so what Sent() gives later comes from
 * the test's own taps.
 */
#include <gmock/gmock.h>

#include "engine/json.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "ui/find_widget.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page.h"

using support::Game;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;

namespace {

// A player who was away for two hours; the server says what came of it.
class Welcomed : public testing::Test {
 protected:
  // A failed ASSERT leaves just this function, and the calling test goes on.
  void Return(int earned) {
    ASSERT_TRUE(game.Await("Msg_Login"));
    game.script().Send("a028|0|2|7200|" + std::to_string(earned) + "|1|203|0|1|2|36000");
    game.EnterMap();
    ASSERT_TRUE(game.Await([] { return Page::IsOpen("offlineearnings"); }, 5));
    game.Step(1);
    game.Sent();
  }
  Game game{{}, Game::Scripted};
};

TEST_F(Welcomed, TellsWhatWasEarnedAndWhoLeft) {
  Return(1234);
  EXPECT_EQ(Game::Text("balancevalText"), "1,234.0");
  // The report's 36000 and 7200 seconds, shown as hours.
  EXPECT_THAT(Game::Text("offlineTimeText"), AllOf(HasSubstr("10:00:00"), HasSubstr("02:00:00")));
  EXPECT_EQ(Game::Text("departedStaff/number"), "×3");
  game.Tap("enterButton");  // it is in the cash already
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("offlineearnings"));
  EXPECT_TRUE(ServiceUpManage::instance->isKeyDown);
  EXPECT_THAT(game.Sent(), testing::Not(Contains(HasSubstr("7029"))));
}

TEST_F(Welcomed, ThenOnePageGreets) {
  Return(1234);
  GlobalDataManater& player = GlobalDataManater::Instance();
  player.HasShowedUI = false;
  player.Today->PayLottery_First = true;
  // The lottery and the mail would both have a reason to open a page. Without a mail the last
  // check would prove nothing.
  ASSERT_FALSE(player.Mail->MailList.empty());
  game.Tap("enterButton");
  game.Step(1);
  EXPECT_TRUE(Page::IsOpen("RotaryTable"));
  game.Tap("closeBtn");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("UIMailContent"));
}

TEST_F(Welcomed, ThreeTimesIsPaidByTheServer) {
  GlobalDataManater& player = GlobalDataManater::Instance();
  // The answer has to be in the script before the request goes out. Its 9000 is the new cash as a
  // whole, not an amount to add.
  game.script().On("7029", {"a020|$echo|2|9000|0|0|0|20|0"});
  Return(1000);
  // The button needs 20 diamonds; 19 are one too few.
  for (const int diamonds : {19, 20}) {
    player.m_diamondNum = diamonds;
    game.Step(0.1f);
    EXPECT_EQ(Find("tripleButton")->Get<engine::Button>()->Interactable(), diamonds == 20);
  }
  const float before = player.GetCurMapData()->CashNum;
  game.Tap("tripleButton");
  // The single amount is in the cash already, so three times 1,000 adds 2,000. Tapping this button
  // is just a choice: the cash changes after the enter button, when the server has answered.
  EXPECT_THAT(Game::Text("balancevalText"), HasSubstr("+2,000.0"));
  EXPECT_EQ(player.GetCurMapData()->CashNum, before);
  game.Tap("enterButton");
  ASSERT_TRUE(game.Await([] { return !Page::IsOpen("offlineearnings"); }, 5));
  game.Step(3);
  EXPECT_EQ(player.GetCurMapData()->CashNum, 9000);
  EXPECT_EQ(Game::Text("greenBackSumText"), "9,000");
}

TEST_F(Welcomed, TwiceIsPaidAsSoonAsTheFilmHasEnded) {
  game.script().On("7029", {"a020|$echo|2|9000|0|0|0|20|0"});
  Return(1000);
  game.Tap("doubleButton");
  const auto button = FindWidget("enterButton")->Get<engine::Rect>();
  // Asks what lies on top at the middle of the enter button: while the film runs, it catches the
  // taps.
  const auto hit = engine::Pointer::HitAll(engine::Canvas::LocalToScreen(button->Area().Center(), button));
  EXPECT_THAT(hit.at(0)->Path(), HasSubstr("Film")) << "nothing is taken before";
  game.Step(4);
  EXPECT_THAT(game.Sent(), Contains("7029 2"));
  EXPECT_THAT(Game::Text("balancevalText"), HasSubstr("+1,000.0"));
  game.Tap("enterButton");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("offlineearnings"));
  // The check above emptied the record, so this shows that the enter button doesn't send the
  // request a second time.
  EXPECT_THAT(game.Sent(), testing::Not(Contains("7029 2")));
}

TEST_F(Welcomed, ClosingTheWindowSpendsNoDiamonds) {
  Return(1000);
  GlobalDataManater::Instance().m_diamondNum = 500;
  game.Step(0.1f);
  game.Tap("tripleButton");
  // The choice made just before is dropped, because no request goes out until the enter button is
  // tapped.
  game.Tap("closeBtn");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("offlineearnings"));
  EXPECT_THAT(game.Sent(), testing::Not(Contains(HasSubstr("7029"))));
}

TEST(DepartedStaff, OneWindowTellsOfAllAreas) {
  Game game;
  game.EnterMap();
  for (const char* area : {"201", "203", "201"}) Fire("Msg_autoDismissal", {engine::Json{{area, 2}}});
  game.Step(1);
  const std::vector<Ref<Object>> rows = Find("onlineDepartureInterface/Panel/Departed")->Children();
  // Three messages make two rows: 201 gets 2 + 2 = 4 and stands first, 203 has its own.
  ASSERT_EQ(rows.size(), 2);
  EXPECT_EQ(rows[0]->Find("number")->Get<engine::Text>()->GetText(), "×4");
  game.Tap("onlineDepartureInterface");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen("onlineDepartureInterface"));
}

TEST(DailyBalance, LinesTakeTheFirstFreePlace) {
  Game game;
  game.EnterMap();
  const auto places = [] {
    std::vector<int> places;
    // Places are 60 units apart and count downwards, hence the minus sign: a y of -60 is place 1.
    for (const Ref<Object>& line : Find("Balance")->Children())
      places.push_back(static_cast<int>(std::round(-line->Get<engine::Rect>()->AnchoredPosition().y / 60)));
    return places;
  };
  Fire("Msg_incomeOrPaySuccess", {"203", 5.f, 1});
  game.Step(1);
  Fire("Msg_incomeOrPaySuccess", {"203", 40.f, 2});
  game.Step(1);
  EXPECT_THAT(places(), testing::ElementsAre(0, 1));
  game.Step(1.6f);  // the first is gone
  Fire("Msg_incomeOrPaySuccess", {"-1", -300.f, 0});
  game.Step(0.5f);
  // The lines come in order of age. The older one keeps place 1 and the new one takes place 0,
  // which became free: after 3.6 seconds the first line is gone, while the second is still there
  // after 3.1.
  EXPECT_THAT(places(), testing::ElementsAre(1, 0));
  EXPECT_THAT(Game::Text("Balance"), HasSubstr("-40.0</color>"));
}

}  // namespace
