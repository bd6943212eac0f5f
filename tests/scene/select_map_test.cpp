/*
 * Opens the page for choosing a map in a running game and reads its entries: the time for which
 * maps left earlier go on earning, and the state of the button for one that can be opened.
 */
#include <gtest/gtest.h>

#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/manager_type.h"
#include "tests/support/game.h"
#include "ui/find_widget.h"
#include "ui/page.h"

using support::Game;

TEST(SelectMap, TellsHowLongTheOthersStillEarn) {
  Game game;
  game.EnterMap();
  GlobalDataManater& player = GlobalDataManater::Instance();
  for (const char* id : {"1", "3", "4", "5"}) {
    const auto map = player.GetMapData(id);
    map->IsUnLock = true;
    // Left half an hour ago. Of two hours a little under 01:30 remains, with the manager a little
    // under 03:30 of four; comparing four characters leaves room for the seconds that pass
    // meanwhile.
    map->LeftTime = player.GetCurServerTimeStamp() - 1800;
  }
  for (const bool hired : {false, true}) {
    player.m_dicManagerData[ManagerType::offlineType] = hired;
    Page::Open("selectmapproperty");
    game.Step(2);
    EXPECT_EQ(Game::Text("Maps#2/lockAndTimeTf").substr(0, 4), hired ? "03:2" : "01:2");
    Page::Close("selectmapproperty");
    game.Step(1);
  }
}

// Entering it can take a while, when the line is cut meanwhile.
TEST(SelectMap, TellsThatAMapIsThereAsSoonAsItIs) {
  Game game;
  game.EnterMap();
  const GlobalDataManater& player = GlobalDataManater::Instance();
  for (const int stars : {2, 3}) {
    Page::Close("selectmapproperty");
    game.Step(1);
    player.GetCurMapData()->StarNum = stars;
    Page::Open("selectmapproperty");
    game.Step(1);
    // Three stars are needed for the button to show; two are too few.
    EXPECT_EQ(FindWidget("Maps#2/selectButton")->ActiveInScene(), stars == 3);
  }
  EXPECT_EQ(Game::Text("Maps#2/selectButton"), UIText("OpenMap"));
  // The page stays open from the last round, so its text has to change without being opened again.
  player.GetMapData("3")->IsUnLock = true;
  game.Step(1);
  EXPECT_EQ(Game::Text("Maps#2/selectButton"), UIText("GoTo"));
}
