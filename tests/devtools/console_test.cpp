/*
 * Works the cheat console by its buttons: a command for cash, hiding the interface and a walker. A
 * game without cheats must lack the console.
 */
#include <gtest/gtest.h>

#include "devtools/debug/test_ai.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "tests/support/game.h"

TEST(Console, SendsCommandsHidesTheInterfaceAndWalksWithCheatsOnly) {
  app::Options options;
  options.map = "2";
  options.cheats = true;
  support::Game game(options);
  game.EnterMap();
  game.Step(1);
  const float cash = GlobalDataManater::Instance().GetCurMapData()->CashNum;
  game.Tap("openBtn");
  EXPECT_EQ(game.Text("inputField"), "AddCash||100000");
  game.Tap("okBtn");
  // The cash arrives some time after the tap, and other income may come on top, hence the waiting
  // and the lower bound.
  EXPECT_TRUE(game.Await([&] { return GlobalDataManater::Instance().GetCurMapData()->CashNum >= cash + 100000; }));

  game.Tap("hideBtn");
  // Find passes over what is hidden; the same button brings it back.
  EXPECT_FALSE(Find("StoreButton"));
  game.Tap("hideBtn");
  EXPECT_TRUE(Find("StoreButton"));

  game.Tap("walkBtn");
  const Ref<TestAI> walker = engine::FindFirst<TestAI>();
  ASSERT_TRUE(walker);
  const Vec3 place = walker->object()->Position();
  EXPECT_TRUE(game.Await([&] { return walker->object()->Position() != place; }, 5));
}

TEST(Console, IsNotThereWithoutCheats) {
  support::Game game;
  game.EnterMap();
  game.Step(1);
  EXPECT_FALSE(Find("MODController"));
}
