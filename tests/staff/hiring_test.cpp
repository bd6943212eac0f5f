#include <gmock/gmock.h>

#include "engine/ui.h"
#include "facilities/area.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "tests/support/game.h"
#include "ui/page.h"
#include "world/points/region_reception.h"

using support::Game;
using testing::Contains;

class Hiring : public testing::Test {
 protected:
  Hiring() {
    game.EnterMap();
    game.Step(2);
  }
  static bool Shown(const char* widget) { return Find(widget) && Find(widget)->ActiveInScene(); }

  Game game;
};

TEST_F(Hiring, EndsWhereTheTablesDo) {
  Page::Open("GoodsProperty", {"black_jack", -1});
  game.Step(1);
  game.Tap("employButton");  // the second of two tables lacks a dealer
  game.Step(1);
  EXPECT_EQ(Game::Text("allSumText"), "4/6");
  game.Sent();
  EXPECT_TRUE(Shown("tablesText"));
  game.Tap("employButton");  // a third one would have no table
  game.Step(1);
  EXPECT_THAT(game.Sent(), testing::Not(Contains("7023 0 205")));
  for (int times = 0; times < 2; ++times) {  // one of each shift stays
    game.Tap("relieveButton");
    game.Step(1);
    EXPECT_EQ(Game::Text("allSumText"), "2/6");
  }
  EXPECT_THAT(Game::Text("receptionSumText"), testing::StartsWith("3 <color")) << "tells what one more brings";
  const float cash = GlobalDataManater::Instance().GetCurMapData()->CashNum;
  game.Tap("employButton");
  game.Step(1);
  EXPECT_EQ(Game::Text("allSumText"), "4/6");
  EXPECT_EQ(Game::Text("receptionSumText"), "6");
  EXPECT_FALSE(Find("employButton")->Get<engine::Button>()->Interactable()) << "grey again";
  EXPECT_NEAR(GlobalDataManater::Instance().GetCurMapData()->CashNum, cash - 160, 1);
}

TEST_F(Hiring, LetsMoreGuestsBeServedAtATime) {
  const int before = RegionReception::Served("chip_room");
  ASSERT_GT(before, 0);
  Send({"7023", "0", "201"});
  EXPECT_TRUE(game.Await([&] { return RegionReception::Served("chip_room") == 2 * before; }, 5));
}

TEST_F(Hiring, OpensBelowTheRowOfItsArea) {
  Page::Open("facilitiesManagement", {false, ""});
  game.Step(1);
  game.Tap("EmployeePageButton");
  game.Step(1);
  game.Tap("StaffRows/employeeinformationitem");
  game.Step(1);
  EXPECT_EQ(Find("StaffRows/employeePageManagement")->SiblingIndex(), 1);
  EXPECT_EQ(Game::Text("employeePageManagement/allSumText"), "2/10");
  game.Tap("StaffRows/employeeinformationitem");
  game.Step(1);
  EXPECT_FALSE(Shown("StaffRows/employeePageManagement"));
}

TEST_F(Hiring, StaysBelowItsRowWhenAnotherAreaOpens) {
  Page::Open("facilitiesManagement", {false, ""});
  game.Step(1);
  game.Tap("EmployeePageButton");
  game.Step(1);
  game.Tap("StaffRows#2");
  game.Step(1);
  const auto row_above = [] {
    const Ref<Object> panel = Find("StaffRows/employeePageManagement");
    return panel->Parent()->Child(panel->SiblingIndex() - 1)->Find("titleText")->Get<engine::Text>()->GetText();
  };
  const std::string above = row_above();
  Send({"7021", std::to_string(AreaOf("roulette").id)});
  ASSERT_TRUE(game.Await([] { return AreaOf("roulette").Finished(); }, 300));
  game.Step(1);
  EXPECT_EQ(row_above(), above);
}

TEST(HiringOnALimitedMap, NamesTheActivity) {
  app::Options castle;
  castle.map = "101";
  Game game(castle);
  game.EnterMap();
  game.Step(2);
  Page::Open("GoodsProperty", {"chip_room", -1});
  game.Step(1);
  game.Tap("employeeButton");
  game.Step(0.1f);
  EXPECT_EQ(Game::Text("allSumText"), "2/10");
  game.Tap("employButton");
  game.Step(1);
  EXPECT_EQ(Game::Text("allSumText"), "4/10");
}
