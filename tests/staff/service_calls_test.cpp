#include <gmock/gmock.h>

#include "engine/motion/animator.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "staff/call_service.h"
#include "staff/employee_base.h"
#include "staff/staff_director.h"
#include "tests/guests/full_house.h"
#include "world/data_area_manager.h"

// A guest asks for a drink, for company or for more, and somebody comes each time and goes back.
TEST(ServiceCalls, BringAHostessWhoGoesBackToHerPlace) {
  FullHouse house("1");
  GlobalDataManater::Instance().GetCurMapData()->UpdateEmploy(DataAreaManager::GetRegionId("service_table"), 1, 1);
  MsgDispatcher::GetInstance().Fire("Msg_employSuccess", {"service_table", 1, 1});
  const auto hostesses = engine::Find("NPCManager")->Get<StaffDirector>()->Select([](const EmployeeBase& member) {
    return member.GetEmployeeType() == EmployeeType::bunnyGirl && member.IsOnDuty();
  });
  ASSERT_EQ(hostesses.size(), 1u);
  const Ref<EmployeeBase> hostess = hostesses.front();
  const Ref<Object> home = hostess->object()->Parent();
  house.Run(1);
  std::set<BunnyServiceType> seen;
  for (int call = 0; call < 30 && seen.size() < 3; ++call) {
    const Ref<CustomBase> guest = house.Entrance(FullHouse::Door(), "chip_room", true);
    if (!house.Await([&] { return !guest->ActiveInScene() || guest->GetJoining(); }, 300) || !guest->GetJoining())
      continue;
    guest->OnReceiveTriggerService();
    const BunnyServiceType wish = guest->GetServiceType();
    SCOPED_TRACE(static_cast<int>(wish));
    const Ref<CallService> bubble = guest->object()->GetInChildren<CallService>();
    ASSERT_TRUE(bubble);
    seen.insert(wish);
    bubble->ClickCallServiceTran();
    EXPECT_FALSE(bubble) << "a second tap finds nothing";
    EXPECT_TRUE(hostess->GetWorking() && !hostess->Free());
    ASSERT_TRUE(house.Await([&] { return hostess->Free(); }, 120));
    EXPECT_EQ(hostess->object()->Parent(), home);
    EXPECT_LT(glm::distance(hostess->object()->Position(), hostess->GetWorkPoint()->Position()), 1.5f);
    EXPECT_TRUE(guest->ActiveInScene());
    guest->Leave();
  }
  EXPECT_EQ(seen.size(), 3u);
}

// Whoever walks to one of the two passes a spot where the attendants see it.
TEST(Attendants, GreetWhoComes) {
  FullHouse house("4");
  for (const auto& [area, kind] :
       {std::pair("hot_spring", EmployeeType::hotSpring), std::pair("ski_resort", EmployeeType::skiResort)}) {
    SCOPED_TRACE(area);
    GlobalDataManater::Instance().GetCurMapData()->UpdateEmploy(DataAreaManager::GetRegionId(area), 1, 1);
    MsgDispatcher::GetInstance().Fire("Msg_employSuccess", {area, 1, 1});
    house.Run(1);
    const auto attendants = engine::Find("NPCManager")->Get<StaffDirector>()->Select([=](const EmployeeBase& member) {
      return member.GetEmployeeType() == kind && member.GetWorking();
    });
    ASSERT_EQ(attendants.size(), 1u);
    const auto greets = [&] {
      return attendants.front()->Get<engine::Animator>()->Integer("play") == Define::AnimatKey::getChip;
    };
    const Ref<CustomBase> guest = RealMap::Place<CustomBase>(FullHouse::Door());
    guest->SetEndPoint(PointManager::GetMovePointTran(area, NPCPointType::LineUpPoint));
    guest->Begin();
    EXPECT_FALSE(greets());
    EXPECT_TRUE(house.Await(greets, 200));
  }
}
