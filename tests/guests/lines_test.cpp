/*
 * Runs a crowded new resort for ten minutes and samples the guests once a second, to see that
 * those in a queue keep their distance.
 */
#include <gtest/gtest.h>

#include "guests/director/guest_director.h"
#include "guests/visits/custom_base.h"
#include "tests/support/game.h"

// A new resort has one game, and more guests than it takes.
TEST(Lines, HoldNobodyButThoseWhoWaitOneBehindTheOther) {
  app::Options options;
  options.map = "1";
  support::Game game(options);
  game.EnterMap();
  const auto director = engine::Find("NPCManager")->Get<GuestDirector>();
  int waiting = 0, close = 0;
  for (int second = 0; second < 600; ++second) {
    game.Step(1);
    std::vector<Ref<CustomBase>> standing;
    // Guests that have begun at their place are left out, since a queue may well stand close to
    // them.
    for (const auto& [id, guest] : director->Guests())
      if (!guest->GetBegin()) standing.push_back(guest);
    for (const auto& guest : standing) {
      if (guest->GetState() != ActionBase::State::queued) continue;
      ++waiting;
      // A queued guest counts once per second, however many stand within 0.6 of it. Fewer than 10
      // such moments are tolerated among more than 600.
      close += std::ranges::any_of(standing, [&](const auto& other) {
        return other != guest && glm::distance(other->object()->Position(), guest->object()->Position()) < 0.6f;
      });
    }
  }
  EXPECT_GT(waiting, 600);
  EXPECT_LT(close, 10);
}
