/*
 * Plays building, upgrading and hiring through a running game: the page tests open a page, tap its
 * widgets by name, let frames pass with Step or Await, and then look at the page, the player's
 * data or the messages sent. The map data is shared with the running game, so a reading holds only
 * for the moment it was taken. The last test needs no game and checks the time formulas alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/names.h"
#include "engine/ui.h"
#include "facilities/area.h"
#include "facilities/building_time.h"
#include "facilities/facility_level.h"
#include "facilities/facility_pages.h"
#include "facilities/money.h"
#include "facilities/upgrade.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/building_cost.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "tutorial/tutorial_manager.h"
#include "ui/find_widget.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/layout/data_manager.h"
#include "world/parameters.h"

using support::Game;

namespace {

TEST(Building, AnAreaIsBoughtBuiltAndOpened) {
  Game game;
  game.EnterMap();
  const float cash = GlobalDataManater::Instance().GetCurMapData()->CashNum;
  const float price = AreaOf("roulette").buildPrice;
  CreateBuildingOrBuildPage("roulette");
  game.Step(1);
  game.Tap("buildButton");
  ASSERT_TRUE(game.Await([] { return AreaOf("roulette").Owned(); }));
  // Frames pass between the two readings of the cash, so up to 100 of other income or pay is
  // tolerated beside the price.
  EXPECT_NEAR(GlobalDataManater::Instance().GetCurMapData()->CashNum, cash - price, 100);
  game.Step(1);
  EXPECT_TRUE(Find("buildingParter")) << "the page doesn't show how long it takes";
  EXPECT_GT(BuildingSecondsLeft("roulette"), 0);
  ASSERT_TRUE(game.Await([] { return AreaOf("roulette").Finished(); }, 200));
  game.Step(1);
  EXPECT_FALSE(Find("BuildingAreaPage"));
  // A closed page alone doesn't prove that the area has opened; it must also stand in the list of
  // unlocked regions.
  const auto& open = DataManager::Instance().MapDetails.UnlockRegionInfo;
  EXPECT_TRUE(std::ranges::any_of(open, [](const auto& region) { return region->RegionName == "roulette"; }));
}

TEST(Building, AFacilityRisesByOneForTwoTapsAtOnce) {
  Game game;
  game.EnterMap();
  GoodsPropertyInit("chip_room");
  game.Step(1);
  const int level = FacilitiesOf("chip_room")[0].level;
  game.Sent();
  // Holding the button itself, with no Step between the clicks, puts both of them in the same
  // frame, before an answer can raise the level.
  const Ref<engine::Button> button = Find("levelUpButton")->Get<engine::Button>();
  button->Click();
  GoodsPropertyInit("chip_room");  // is open already
  // Opening the page again may have destroyed the button, in which case the Ref tests false and
  // there is nothing to click.
  if (button) button->Click();
  ASSERT_TRUE(game.Await([&] { return FacilitiesOf("chip_room")[0].level > level; }));
  // The wait above ends at the first rise. One more step gives a second rise time to show before
  // the level is compared exactly.
  game.Step(1);
  EXPECT_EQ(FacilitiesOf("chip_room")[0].level, level + 1);
  EXPECT_EQ(Game::Text("GoodsProperty/Panel/Inside/Facilities/levelText"), "Lv 2/6");
}

TEST(Building, AFilmPaysWhatAnUpgradeLacks) {
  Game game;
  game.EnterMap();
  const auto level = [] { return FacilitiesOf("chip_room")[0].level; };
  const auto cash = [] { return GlobalDataManater::Instance().GetCurMapData()->CashNum; };
  GoodsPropertyInit("chip_room");
  game.Step(1);
  // Spends cash until the next level costs more than is left. Each round waits for the rise,
  // because the condition reads the price of the level after the current one.
  while (NextLevel(FacilitiesOf("chip_room")[0]).upPrice <= cash()) {
    const int before = level();
    game.Tap("levelUpButton");
    ASSERT_TRUE(game.Await([&] { return level() > before; }));
    game.Step(1);
  }
  const int before = level();
  // Reading the sent messages also empties the list, so the next reading holds just what the
  // following tap causes.
  game.Sent();
  game.Tap("levelUpButton");
  const std::string film = "priceSpreadPage/Panel/Inside/adButton";
  // The page can be there before its button accepts a tap, so both are awaited.
  ASSERT_TRUE(game.Await([&] { return Find(film) && Find(film)->Get<engine::Button>()->Interactable(); }));
  game.Step(1);
  // The two messages of this test differ in their second field alone: 0 when the film is offered,
  // 1 when it has been watched.
  EXPECT_THAT(game.Sent(), testing::ElementsAre("7092 0 2 201 20100"));
  game.Tap(film);
  ASSERT_TRUE(game.Await([] { return !Find("priceSpreadPage"); }));
  EXPECT_THAT(game.Sent(), testing::ElementsAre("7092 1 2 201 20100"));
  game.Tap("levelUpButton");
  ASSERT_TRUE(game.Await([&] { return level() > before; }));
  EXPECT_EQ(Purse::CashHelp(), 4);
}

TEST(Building, WhoHasJustEnoughCanBuildAndUpgrade) {
  Game game;
  game.EnterMap();
  support::NobodyComes();
  MapData& map = *Player().GetCurMapData();
  const Upgrade for_cash{FacilitiesOf("black_jack")[0]};
  // Same facility and same price; just the flag for the currency differs, so one set of numbers
  // serves both branches of Possible.
  Upgrade for_diamonds = for_cash;
  for_diamonds.next.forDiamonds = true;
  const AreaEmployeeAttribute site = AreaOf(AreaKinds()[0].Next());
  Page::Open("facilitiesManagement", {false, ""});
  // The step lets the page bring the button up to date with the changed map data. The row has to
  // be the one that offers `site`, whose price and oxygen the loop sets.
  const auto can_build = [&] {
    game.Step(0.1f);
    return FindWidget("BuildRows#1/buildButton")->Get<engine::Button>()->Interactable();
  };
  // Tries the exact limit and one below it. If the site needs 10 oxygen, the maximum lies 10 above
  // the present use in the first round, which must be enough, and 9 above it in the second, which
  // must not.
  for (const int lacking : {0, 1}) {
    map.CashNum = site.buildPrice;
    map.MaxOxygenNum = map.OxygenNum + site.oxygen - lacking;
    EXPECT_EQ(can_build(), !lacking);
    // The cash is still the price of the site and has to cover this upgrade too, so that oxygen
    // alone decides.
    map.MaxOxygenNum = map.OxygenNum + for_cash.Oxygen() - lacking;
    EXPECT_EQ(for_cash.Possible(), !lacking);
    // Oxygen is sufficient again in both rounds, which leaves the one missing diamond as the sole
    // reason to refuse.
    map.MaxOxygenNum = map.OxygenNum + for_cash.Oxygen();
    Player().m_diamondNum = static_cast<int>(for_diamonds.next.upPrice) - lacking;
    EXPECT_EQ(for_diamonds.Possible(), !lacking);
  }
}

TEST(Building, AFingerLeadsThroughATask) {
  Game game;
  game.EnterMap();
  GoodsPropertyInit("chip_room", 2010101);
  // The names stand in the order in which the finger points at them. It must vanish after each
  // tap, or the next wait would be met by the old finger.
  for (const char* step : {"GoodsAttribute", "levelUpButton", "closeBtn"}) {
    SCOPED_TRACE(step);
    ASSERT_TRUE(game.Await([] { return TutorialManager::IsShowingFinger(); }, 5));
    game.Step(0.4f);  // a tap that comes sooner was meant for something else
    game.Tap(step);
    EXPECT_TRUE(game.Await([] { return !TutorialManager::IsShowingFinger(); }, 1));
  }
  EXPECT_TRUE(game.Await([] { return !Find("GoodsProperty"); }, 5));
}

TEST(Building, AQueueForChipsLeadsToTheButtonThatHires) {
  Game game;
  game.EnterMap();
  support::NobodyComes();
  UiDataManager::Instance().playerSaveData.isFirstTaskHint = false;
  game.Step(2);
  // Without a finger at this point, the one awaited below can be put down to the changed
  // parameter.
  ASSERT_FALSE(TutorialManager::IsShowingFinger());
  Parameters::EXCHANGE_WAIT_SUM = 1;
  ASSERT_TRUE(game.Await(TutorialManager::IsShowingFinger, 2));
  FacilitiesManagementInit(false);
  game.Step(0.2f);
  EXPECT_FALSE(TutorialManager::IsShowingFinger()) << "covers another panel";
  Page::Close("facilitiesManagement");
  game.Step(1);
  ASSERT_TRUE(game.Await(TutorialManager::IsShowingFinger, 2));
  GoodsPropertyInit("chip_room");
  game.Step(1);
  EXPECT_TRUE(TutorialManager::IsShowingFinger());
  game.Tap("employButton");
  // The page stays open until 7023 is no longer awaited, so that the hiring is settled before the
  // finger is looked for again.
  ASSERT_TRUE(game.Await([] { return !Awaiting("7023"); }, 5));
  Page::Close("GoodsProperty");
  // Longer than the limit of 2 within which the finger had to come back above, so its absence now
  // means that its cause is gone.
  game.Step(3);
  EXPECT_FALSE(TutorialManager::IsShowingFinger());
}

TEST(BuildingTime, ReadsAsAClockAndCostsADiamondAMinuteBegun) {
  struct Case {
    int seconds;
    const char* clock;
    int diamonds;
  };
  // Hours run on past 24, and a minute begun costs a whole diamond: 90061 seconds are 25 hours, 1
  // minute and 1 second, or 1501 full minutes and a started one, hence 1502.
  for (const Case& c :
       {Case{3599, "00:59:59", 60}, {3600, "01:00:00", 60}, {61, "00:01:01", 2}, {90061, "25:01:01", 1502}}) {
    EXPECT_EQ(ClockText(c.seconds), c.clock);
    EXPECT_EQ(DiamondsToFinish(c.seconds), c.diamonds);
  }
}

}  // namespace
