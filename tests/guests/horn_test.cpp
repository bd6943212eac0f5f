#include <gmock/gmock.h>

#include "guests/director/guest_director.h"
#include "player/global_data_manater.h"
#include "player/horn_data.h"
#include "player/map_data.h"
#include "tests/support/game.h"

using testing::Contains;

TEST(Horn, TapsCallAGuestAndTimeRefillsTheMeter) {
  support::Game game;
  game.EnterMap();
  const GlobalDataManater& player = GlobalDataManater::Instance();
  player.GetCurMapData()->StarNum = 1;
  ASSERT_TRUE(game.Await([] { return bool(engine::Find("HornButton")); }, 2)) << "it comes with the first star";
  const auto& guests = engine::Find("NPCManager")->Get<GuestDirector>()->Guests();
  for (int tap = 0; tap < 10; ++tap) game.Tap("HornButton");
  game.Step(0.5f);
  EXPECT_THAT(game.Sent(), testing::Not(Contains("709b 1")));
  const size_t before = guests.size();
  game.Tap("HornButton");
  EXPECT_TRUE(game.Await([&] { return player.Horn->HornClickCount == 1; }, 5));
  EXPECT_GT(guests.size(), before);
  EXPECT_TRUE(game.Await([&] { return player.Horn->HornClickCount == 0; }, 15)) << "a unit comes back";
}
