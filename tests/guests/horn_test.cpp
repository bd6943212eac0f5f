/*
 * Taps the horn as a player would and follows the count of used units, which rises when enough
 * taps have called a guest and falls again with time. The second half puts a new button in place
 * of the old one while units are still used, to see that refilling goes on.
 */
#include <gmock/gmock.h>

#include "engine/engine.h"
#include "frame/copy.h"
#include "guests/director/guest_director.h"
#include "player/global_data_manater.h"
#include "player/horn_data.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "ui/find_widget.h"

using testing::Contains;

TEST(Horn, TapsCallAGuestAndTimeRefillsTheMeter) {
  support::Game game;
  game.EnterMap();
  const GlobalDataManater& player = GlobalDataManater::Instance();
  player.GetCurMapData()->StarNum = 1;
  ASSERT_TRUE(game.Await([] { return bool(engine::Find("HornButton")); }, 2)) << "it comes with the first star";
  const auto& guests = engine::Find("NPCManager")->Get<GuestDirector>()->Guests();
  // Ten taps are one too few; the eleventh below uses a unit and brings a guest.
  for (int tap = 0; tap < 10; ++tap) game.Tap("HornButton");
  game.Step(0.5f);
  EXPECT_THAT(game.Sent(), testing::Not(Contains("709b 1")));
  const size_t before = guests.size();
  game.Tap("HornButton");
  EXPECT_TRUE(game.Await([&] { return player.Horn->HornClickCount == 1; }, 5));
  EXPECT_GT(guests.size(), before);
  EXPECT_TRUE(game.Await([&] { return player.Horn->HornClickCount == 0; }, 15)) << "a unit comes back";

  for (int used : {1, 2}) {
    // Eleven taps again for each unit, so that two are missing when the button is replaced.
    for (int tap = 0; tap < 11; ++tap) game.Tap("HornButton");
    ASSERT_TRUE(game.Await([&] { return player.Horn->HornClickCount == used; }, 5));
  }
  engine::Destroy(FindWidget("HornButton")->Parent());
  Copy("AddGuestsByClick", engine::Find("Canvas"));  // as when the map is entered again
  const auto all_back = [&] {
    engine::Engine::Frame(0.002f);  // pictures don't end with the seconds of a unit
    return player.Horn->HornClickCount == 0;
  };
  EXPECT_TRUE(game.Await(all_back, 25)) << "and so does the last of several";
}
