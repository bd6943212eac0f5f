/*
 * Follows the guests with a behaviour of their own through whole visits: groups of friends, the
 * VIP, the sponsor, the vampire and the guide of the tutorial. Each test lets them into a
 * FullHouse and waits for a state, mostly until the house is empty again. What must hold on the
 * way, such as a group staying complete, is gathered inside the awaited condition, which is looked
 * at every half second. STAY_TIME is set after the house is built and before the guests enter.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "engine/motion/animator.h"
#include "engine/random.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "guests/visits/custom_companion_action.h"
#include "guests/visits/custom_guide_action.h"
#include "staff/call_service.h"
#include "tests/guests/full_house.h"
#include "tutorial/tutorial_manager.h"
#include "world/data_area_manager.h"
#include "world/points/region_reception.h"

namespace {

// The animator's "play" number tells which motion is shown.
int Motion(const Ref<CustomBase>& guest) { return guest->Get<engine::Animator>()->Integer("play"); }

// The first one leads.
std::vector<Ref<CustomCompanionAction>> Group(FullHouse& house, bool inside = true) {
  std::vector<Ref<CustomCompanionAction>> friends;
  for (int i = 0; i < 3; ++i)
    friends.push_back(
        house.Entrance(FullHouse::Door(), "CustomCompanionAction", CustomType::companionGambler, "chip_room", inside)
            ->Get<CustomCompanionAction>());
  // The group exists from here on: before this the three are single guests, and the leader doesn't
  // count as its own follower.
  friends[0]->AddFollower(friends[1]);
  friends[0]->AddFollower(friends[2]);
  return friends;
}

void ExpectThemToLeaveTogether(FullHouse& house) {
  bool apart = false;
  size_t rooms = 0;
  EXPECT_TRUE(house.Await(
      [&] {
        // The house holds groups of three and nobody else, so a number that three doesn't divide
        // means that some have left without the others.
        apart |= house.guests.size() % 3 != 0;
        // Keeps the largest number of rooms in use at once, because the list is empty again by the
        // end.
        rooms = std::max(rooms, RegionReception::GetVipRoomUseList().size());
        return house.guests.empty();
      },
      900));
  EXPECT_FALSE(apart) << "one was left behind";
  EXPECT_EQ(rooms, 1u);
  EXPECT_TRUE(RegionReception::GetVipRoomUseList().empty());
}

}  // namespace

TEST(SpecialGuests, FriendsPlayInOneRoomAndLeaveTogether) {
  FullHouse house("2");
  Parameters::STAY_TIME = 400;
  // The seed is set right before the group enters, so that the choices that follow are the same in
  // every run.
  engine::Random::Seed(1);  // some groups play at machines instead
  const auto friends = Group(house);
  // Playing alone isn't enough: all must have joined in the region of the leader.
  const auto together = [&] {
    return std::ranges::all_of(friends, [&](const auto& guest) {
      return guest->GetJoining() && guest->GetRegionName() == friends[0]->GetRegionName();
    });
  };
  EXPECT_TRUE(house.Await(together, 390));
  ExpectThemToLeaveTogether(house);
}

TEST(SpecialGuests, FriendsWaitBehindWhoChangesMoney) {
  FullHouse house("2");
  const auto friends = Group(house, false);
  // The leader stands at the counter that is its place but hasn't begun, which is the moment when
  // the others have to find somewhere to wait.
  const auto at_counter = [&] {
    const Ref<Object> counter = friends[0]->Place();
    return counter && counter->Get<PointRecord>()->regionName == "chip_room" &&
           friends[0]->GetStartPoint() == counter && !friends[0]->GetBegin();
  };
  ASSERT_TRUE(house.Await(at_counter, 120));
  // Gives the two followers time to reach their waiting places before distances are measured.
  house.Run(4);
  // Measures on the floor only, so that a difference in height can't pass for distance.
  const auto apart = [](const Ref<Object>& one, const Ref<Object>& other) {
    const Vec3 way = one->Position() - other->Position();
    return std::hypot(way.x, way.z);
  };
  // Each friend is checked against all counters, not just the leader's, since standing at another
  // one would block it as well.
  for (const auto& guest : {friends[1], friends[2]})
    for (const Ref<Object>& counter : PointManager::GetAllMovePointTran("chip_room", NPCPointType::GuestPoint))
      EXPECT_GT(apart(guest->object(), counter), 0.7f) << counter->Name();
  EXPECT_GT(apart(friends[1]->object(), friends[2]->object()), 0.5f);
}

TEST(SpecialGuests, WhoFellBehindFindsItsSeatToo) {
  FullHouse house("2");
  Parameters::STAY_TIME = 400;
  engine::Random::Seed(1);
  const auto friends = Group(house);
  const Ref<CustomCompanionAction> leader = friends[0], last = friends[2];
  // Waits until the leader has less than 4 to go, so the last friend is moved when the seat is
  // chosen but not yet taken.
  const auto almost_there = [&] {
    return leader->Place() && glm::distance(leader->Place()->Position(), leader->object()->Position()) < 4;
  };
  ASSERT_TRUE(house.Await(almost_there, 300));
  const Vec3 seat = leader->Place()->Position();
  // The height is the leader's, which keeps the friend on the floor; only the way to the seat
  // becomes longer.
  last->object()->SetPosition({seat.x, leader->object()->Position().y, seat.z + 12});  // behind the wall
  EXPECT_TRUE(house.Await([&] { return last->GetJoining(); }, 60));
}

// One is served at its seat, one loses sight of the others when the dealer goes: they find each other again.
TEST(SpecialGuests, FriendsStayTogetherWhateverHappensAtTheTable) {
  FullHouse house("2");
  Parameters::STAY_TIME = 400;
  engine::Random::Seed(1);
  const auto friends = Group(house);
  const auto play = [&] { return std::ranges::all_of(friends, [](const auto& guest) { return guest->GetJoining(); }); };
  ASSERT_TRUE(house.Await(play, 390));
  // The service is called for one friend alone while all three are seated.
  friends[1]->CallService({}, {});
  house.Run(20);
  // All are dismissed, whatever each was doing, and the group still has to leave complete from one
  // room.
  for (const auto& guest : friends) guest->DealerDismissal();
  ExpectThemToLeaveTogether(house);
}

// A hostess of the lounge doesn't come to a private room.
TEST(SpecialGuests, FriendsCallOnlyTheHostessOfTheirRoom) {
  FullHouse house("2");
  Parameters::STAY_TIME = 400;
  engine::Random::Seed(1);
  // The staff are entered in the map's data first and announced afterwards, so that listeners find
  // them there.
  const auto hire = [](const std::string& area) {
    GlobalDataManater::Instance().GetCurMapData()->UpdateEmploy(DataAreaManager::GetRegionId(area), 1, 1);
    MsgDispatcher::GetInstance().Fire("Msg_employSuccess", {area, 1, 1});
  };
  // Sends one group through a whole visit and tells whether any of them called for service. It
  // waits until the house is empty, so the next group starts afresh.
  const auto group_calls = [&] {
    const auto friends = Group(house);
    bool called = false;
    EXPECT_TRUE(house.Await(
        [&] {
          for (const auto& guest : friends)
            called |= house.guests.contains(guest->GetId()) && guest->object()->GetInChildren<CallService>();
          return house.guests.empty();
        },
        900));
    return called;
  };
  hire("service_table");
  // One hostess in the lounge must not lead to a call from the private room.
  EXPECT_FALSE(group_calls());
  for (const std::string& room : DataAreaManager::GetAllVIPAreaName()) hire(room);
  // Whether a group wants service is a matter of chance, so groups are sent until one calls, with
  // a limit that ends the loop if none does.
  int groups = 1;  // not each wants something
  while (!group_calls() && groups < 20) ++groups;
  EXPECT_LT(groups, 20);
}

TEST(SpecialGuests, TheVipPlaysWithoutChangingChips) {
  FullHouse house("2");
  Parameters::STAY_TIME = 60;
  const Ref<CustomBase> guest = house.Entrance(FullHouse::Door(), "CustomVIPAction", CustomType::vipGambler);
  // The region is right from the start: the visit begins with a poker area and not with the chip
  // room.
  EXPECT_TRUE(DataAreaManager::IsPlayPokerArea(guest->GetRegionName())) << guest->GetRegionName();
  EXPECT_TRUE(house.Await([&] { return guest->GetJoining(); }, 60));
  bool chips = false;
  EXPECT_TRUE(house.Await(
      [&] {
        // Remembered over the whole visit, since the region at the end says nothing about the
        // places in between.
        chips |= guest->GetRegionName() == "chip_room";
        return house.guests.empty();
      },
      1200));
  EXPECT_FALSE(chips);
}

TEST(SpecialGuests, TheSponsorDancesUntilItsBusinessIsDone) {
  FullHouse house("2");
  const Ref<CustomBase> guest = house.Entrance(FullHouse::Door(), "CustomLuxuryAction", CustomType::luxuryGambler);
  EXPECT_TRUE(house.Await([&] { return Motion(guest) == Define::AnimatKey::dance; }, 60));
  // The dance goes on without an end of its own; it takes the message below to make the sponsor
  // leave.
  house.Run(100);
  EXPECT_EQ(Motion(guest), Define::AnimatKey::dance);
  MsgDispatcher::GetInstance().Fire("Msg_BusinessmanLeave");
  EXPECT_TRUE(house.Await([&] { return house.guests.empty(); }, 60));
  // Fired again after the guest went back to the pool, to show that it no longer listens.
  MsgDispatcher::GetInstance().Fire("Msg_BusinessmanLeave");
  EXPECT_FALSE(guest->ActiveInScene()) << "who has left hears nothing";
}

TEST(SpecialGuests, TheVampireVanishesAtTheAltar) {
  FullHouse house("101");
  // Starts at the waiting point of the altar and not at the door, so just the end of the visit is
  // played.
  house.Entrance(PointManager::GetQueuedPointTran("altar_area"), "CVampireShowAction", CustomType::vampire);
  house.Run(4);
  // After 4 seconds the vampire must still be there: it vanishes after its show, not on arrival.
  EXPECT_EQ(house.guests.size(), 1u);
  EXPECT_TRUE(house.Await([&] { return house.guests.empty(); }, 20));
}

TEST(SpecialGuests, TheFirstGuestLeadsThroughTheLesson) {
  struct Case {
    SavePoint step;
    std::vector<std::string> areas;
  };
  // One house serves all three cases, which works because each guest has left before the next one
  // enters.
  FullHouse house("2");
  TutorialManager::IsTutorial = true;
  // The further the lesson was saved, the fewer places are left: each later step drops those
  // already shown and still ends at the bbq.
  for (const Case& c : {Case{SavePoint::None, {"chip_room", "black_jack", "bbq"}},
                        Case{SavePoint::EmployDealer, {"roulette", "bbq"}}, Case{SavePoint::EmployChef, {"bbq"}}}) {
    SCOPED_TRACE(static_cast<int>(c.step));
    const Ref<CustomBase> guest = house.Entrance(FullHouse::Door(), "CustomGuideAction", CustomType::guideGambler);
    guest->Get<CustomGuideAction>()->SetSavePoint(c.step);
    std::vector<std::string> areas;
    bool served = false;
    EXPECT_TRUE(house.Await(
        [&] {
          // The exchange lets the service be called once per guest, although the condition is
          // looked at many times.
          if (guest->GetJoining() && !std::exchange(served, true)) guest->CallService({}, {});
          // Adds a region only when it differs from the last one, which turns the samples into the
          // order of places visited.
          if (areas.empty() || areas.back() != guest->GetRegionName()) areas.push_back(guest->GetRegionName());
          return house.guests.empty();
        },
        200));
    EXPECT_EQ(areas, c.areas);
    // Checked after each guest, since a count that wasn't given back would add up over the cases.
    EXPECT_EQ(Parameters::CURRENT_RECEPTION_NUM, 0);
  }
}
