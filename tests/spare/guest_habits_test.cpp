/*
 * Checks which actions a guest may choose after a number of rounds in each region. The choice is
 * random, so every case is asked many times and the set of answers is compared with the full set
 * allowed.
 */
#include "spare/guest_habits.h"

#include <gtest/gtest.h>

#include <set>

#include "tests/guests/full_house.h"

using CustomId = GuestHabits::CustomId;

TEST(GuestHabits, DecideAnewAfterEveryRound) {
  FullHouse house("2");
  EXPECT_EQ(GuestHabits::GetBornTime(), 6);
  struct Case {
    const char* name;
    std::function<std::string()> ask;
    std::set<std::string> answers;
  };
  // The inner lambda copies the region and the rounds, since it is called long after this one has
  // returned.
  const auto after = [](const char* region, int rounds) {
    return [=] { return GuestHabits::GetHavePlay(CustomId::playedPoker, region, rounds); };
  };
  for (const Case& c : {
           Case{"no round yet", after("roulette", 0), {""}},
           {"the first round", after("roulette", 1), {"act_applause_1", "act_callservice_1", "leave_poker"}},
           {"the second round", after("slot_machine", 2), {"act_applause_1", "leave_machine"}},
           {"enough", after("viproom_1", 3), {"leave_vip_room"}},
           {"more than enough", after("roulette", 9), {"leave_poker"}},
           {"at the bar", after("bar", 3), {"act_applause_1"}},
           {"not asked to leave",
            [] { return GuestHabits::GetPlay(CustomId::playedPoker, "roulette", 3); },
            {"act_applause_1"}},
           {"sits on",
            [] { return GuestHabits::GetPlayAction(CustomId::playedMachine, "slot_machine", 2); },
            {"act_sit", "leave_machine"}},
           {"the first time",
            [] { return GuestHabits::GetPlayAction(CustomId::original, "slot_machine", 0); },
            {"act_sit", "act_play_1"}},
           {"the way in", [] { return GuestHabits::GetFirstEntrace(CustomId::couples); }, {"black_jack", "vip_room"}},
           {"after a machine, without a bar",
            [] { return GuestHabits::GetLeaveFromMachine(CustomId::playedService); },
            {"poker", "leave_area"}},
       }) {
    std::set<std::string> answers;
    // Comparing whole sets catches an unexpected answer as well as one that never comes. An answer
    // with a chance of one in ten would be missed in 200 draws about once in a billion runs.
    for (int i = 0; i < 200; ++i) answers.insert(c.ask());
    EXPECT_EQ(answers, c.answers) << c.name;
  }
}
