#include <gtest/gtest.h>

#include "player/requests.h"
#include "staff/employee_base.h"
#include "staff/game_tables_action.h"
#include "staff/staff_director.h"
#include "tests/support/game.h"
#include "world/characters/npc_manager.h"
#include "world/points/point_record.h"

namespace {

constexpr const char* kHall = "205";  // black jack, where one of the two dealers a shift is sent away first

class Shifts : public testing::Test {
 protected:
  Shifts() {
    game.EnterMap();
    game.Step(3);
    Send({"7023", "1", kHall});
    EXPECT_TRUE(game.Await([] { return Seen() == "W -"; }, 5)) << Seen();
  }

  static StaffDirector::Staff Dealers(WorkType shift) {
    return Find("NPCManager")->Get<StaffDirector>()->Select([=](const EmployeeBase& member) {
      return member.GetWorkRegion() == "black_jack" && member.GetWorkType() == shift;
    });
  }
  // "W" works, "C" comes, "-" is out of sight.
  static std::string Seen(WorkType shift) {
    std::string seen;
    for (const Ref<EmployeeBase>& dealer : Dealers(shift))
      seen += dealer->GetWorking() ? 'W' : dealer->IsOnDuty() ? 'C' : dealer->ActiveInScene() ? 'G' : '-';
    return seen;
  }
  static std::string Seen() { return Seen(WorkType::daytime) + " " + Seen(WorkType::night); }

  support::Game game;
};

}  // namespace

TEST_F(Shifts, TheNextOneTakesOverAtItsPlace) {
  ASSERT_TRUE(game.Await([] { return Seen() == "W -"; }, 5)) << Seen();
  ASSERT_TRUE(game.Await("Msg_StaffShift", 400));
  EXPECT_TRUE(game.Await([] { return Seen() == "W C"; }, 5)) << "the old one stays until somebody comes";
  const std::string table = Dealers(WorkType::daytime)[0]->GetWorkPoint()->Get<PointRecord>()->relationID;
  bool open = true;
  EXPECT_TRUE(game.Await(
      [&] {
        open &= GameTablesAction::IsRegister(table);
        return Seen() == "G W";
      },
      60))
      << Seen();
  EXPECT_TRUE(open) << "guests would have been sent away";
  EXPECT_TRUE(game.Await([] { return Seen() == "- W"; }, 60)) << Seen();
}

TEST_F(Shifts, WhoIsSentAwayOnTheLastStepsLeavesNoTableOpen) {
  Send({"7023", "0", kHall});
  ASSERT_TRUE(game.Await([] { return Seen() == "WW --"; }, 5)) << Seen();
  const Ref<EmployeeBase> old = Dealers(WorkType::daytime)[1], next = Dealers(WorkType::night)[1];
  const std::string table = next->GetWorkPoint()->Get<PointRecord>()->relationID;
  ASSERT_TRUE(game.Await([&] { return next->IsOnDuty() && !old->IsOnDuty(); }, 500)) << Seen();
  EXPECT_FALSE(next->GetWorking());
  EXPECT_TRUE(GameTablesAction::IsRegister(table));
  Send({"7023", "1", kHall});
  EXPECT_TRUE(game.Await([] { return Dealers(WorkType::night).size() == 1; }, 5));
  EXPECT_FALSE(next->GetWorking()) << "too late";
  EXPECT_FALSE(GameTablesAction::IsRegister(table)) << "guests would wait for nobody";
}

TEST_F(Shifts, FollowWhatThePlayerHires) {
  game.Step(3);
  Send({"7023", "0", kHall});
  EXPECT_TRUE(game.Await([] { return Seen() == "WW --"; }, 5)) << Seen();
  const Ref<EmployeeBase> last = Dealers(WorkType::daytime).back();
  Send({"7023", "1", kHall});
  EXPECT_TRUE(game.Await([] { return Seen() == "W -"; }, 5)) << Seen();
  Send({"7023", "0", kHall});
  EXPECT_TRUE(game.Await([&] { return Seen() == "WW --" && !last->GetWorking(); }, 5)) << Seen();
  EXPECT_NE(Dealers(WorkType::daytime).back(), last) << "who leaves for good doesn't come back at once";
  EXPECT_TRUE(game.Await([&] { return !last->ActiveInScene(); }, 90));
  EXPECT_EQ(Seen(), "WW --");
}
