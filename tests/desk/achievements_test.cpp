/*
 * Replaces the current achievement group while its page is open, fires the update message during
 * the change, and checks that the rows end up where they stood.
 */
#include <gtest/gtest.h>

#include "engine/names.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/achieve_group_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "ui/page.h"

namespace {

TEST(Achievements, TheNextGroupArrivesWhateverIsCountedMeanwhile) {
  support::Game game;
  game.EnterMap();
  game.Step(2);
  const Ref<Object> rows = Widgets(Page::Open("AccomplishTaskPage")).Named("Achievements");
  game.Step(1);
  const float place = rows->LocalPosition().x;
  MapData& map = *Player().GetCurMapData();
  map.UpdateAchieveGroups({map.CurAchieveGroup().GroupId});
  // The messages come 0.1 s apart, so they fall into the second in which the new group arrives.
  for (int guest = 0; guest < 4; ++guest) {
    game.Step(0.1f);
    Fire("Msg_UpdateAchieveData");
  }
  game.Step(1);
  EXPECT_NEAR(rows->LocalPosition().x, place, 1);
}

}  // namespace
