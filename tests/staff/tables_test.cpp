#include <gmock/gmock.h>

#include <algorithm>

#include "guests/visits/custom_base.h"
#include "player/global_data_manater.h"
#include "player/kinds/npc_infos.h"
#include "staff/custom_play_dic.h"
#include "staff/employee_base.h"
#include "staff/staff_director.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "world/characters/npc_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"

namespace {

class Tables : public testing::Test {
 protected:
  Tables() {
    game.EnterMap();
    support::NobodyComes();
    game.Step(2);
  }

  static Ref<CustomBase> Player() {
    const auto who =
        NPCManager::OneOf([](const NPCInfos& infos) { return infos.customType == CustomType::normalGambler; });
    const Ref<ActionBase> npc =
        Find("NPCManager")
            ->Get<NPCManager>()
            ->CreateNPC(who, "CustomBase", PointManager::GetMovePointTran("born_area", NPCPointType::BornPoint, false));
    const Ref<CustomBase> guest = npc->Get<CustomBase>();
    guest->Entrance(CustomType::normalGambler, "chip_room", true);
    return guest;
  }
  static Ref<EmployeeBase> Dealer(WorkType shift) {
    const auto dealers = Find("NPCManager")->Get<StaffDirector>()->Select([=](const EmployeeBase& member) {
      return member.GetWorkRegion() == "black_jack" && member.GetWorkType() == shift;
    });
    return dealers.empty() ? nullptr : dealers.front();
  }
  // One who has sat down at the table with a dealer; who finds no dealer goes elsewhere.
  Ref<CustomBase> Seated() {
    for (int guests = 0; guests < 20; ++guests) {
      const Ref<CustomBase> guest = Player();
      if (game.Await([=] { return AtTable(guest); }, 30)) return guest;
    }
    return nullptr;
  }
  static bool AtTable(const Ref<CustomBase>& guest) {
    const auto* guests = CustomPlayDic::GetList(Table());
    return guests && std::ranges::count(*guests, guest->object()) > 0;
  }
  static std::string Table() { return Dealer(WorkType::daytime)->GetWorkPoint()->Get<PointRecord>()->relationID; }

  support::Game game;
};

}  // namespace

TEST_F(Tables, EarnWithTheirDealer) {
  const Ref<CustomBase> guest = Seated();
  ASSERT_TRUE(guest);
  EXPECT_TRUE(game.Await([&] { return guest->GetBeginRound(); }, 20));
  game.Sent();
  game.Step(20);
  EXPECT_THAT(game.Sent(), testing::Contains(testing::HasSubstr(" 205")));
}

TEST_F(Tables, FinishTheRoundBeforeTheDealerLeaves) {
  ASSERT_TRUE(Seated());
  const Ref<EmployeeBase> day = Dealer(WorkType::daytime), night = Dealer(WorkType::night);
  ASSERT_TRUE(game.Await([=] { return day->Free(); }, 20));  // so that the round has only just begun
  ASSERT_TRUE(game.Await([=] { return !day->Free(); }, 20));
  day->WaitWorkOver();
  night->OnDuty();
  game.Step(0.5f);
  EXPECT_TRUE(day->GetWorking());
  EXPECT_TRUE(game.Await([=] { return !day->GetWorking(); }, 12));
  EXPECT_TRUE(game.Await([=] { return night->GetWorking(); }, 60));
}

TEST_F(Tables, OfADismissedDealerAreLeftAtOnce) {
  const Ref<CustomBase> guest = Seated();
  ASSERT_TRUE(guest);
  const Ref<EmployeeBase> dealer = Dealer(WorkType::daytime);
  ASSERT_TRUE(game.Await([=] { return !dealer->Free(); }, 20));
  dealer->Dismissal();
  EXPECT_EQ(CustomPlayDic::GetList(dealer->GetWorkPoint()->Get<PointRecord>()->relationID), nullptr);
  EXPECT_TRUE(game.Await([=] { return !guest->GetJoining(); }, 3));
}
