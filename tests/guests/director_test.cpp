/*
 * Runs the directors of guests and vehicles on real maps and counts who appears, when and why.
 * Most tests enter an owned map, let time pass with Step, or fire a message as the rest of the
 * game would, and then look at the lists the directors keep. The last two need no map: they check
 * how a group's size is drawn and who stands in a queue. Guests are pooled, so leaving means going
 * back to the pool and coming again means being taken from it.
 */
#include <gmock/gmock.h>

#include "frame/buses/msg_dispatcher.h"
#include "guests/director/guest_director.h"
#include "guests/director/vehicle_director.h"
#include "guests/vehicles/car_base.h"
#include "guests/visits/custom_base.h"
#include "player/kinds/npc_infos.h"
#include "tests/world/real_map.h"
#include "world/characters/action_base.h"
#include "world/characters/npc_pool.h"
#include "world/characters/npc_queued.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

namespace {

class Director : public testing::Test {
 protected:
  // The map must be owned before it is entered. The manager is looked up afterwards because it
  // belongs to the scene of that map.
  void Enter(const std::string& map) {
    game.Own(map, true);
    ASSERT_TRUE(game.Enter(map));
    manager = engine::Find("NPCManager");
  }
  size_t Guests() const { return manager->Get<GuestDirector>()->Guests().size(); }
  static void Fire(const std::string& message, const Values& args) { MsgDispatcher::GetInstance().Fire(message, args); }

  RealMap game;
  Ref<Object> manager;
};

class Builder : public DirectorPart {
 public:
  // Keeps the order and any repeats, so a test can tell one report from several.
  void OnRegionBuilt(const std::string& region) override { built.push_back(region); }
  std::vector<std::string> built;
};

}  // namespace

TEST_F(Director, GuestsComeOnFootAndByCarWithinTenSeconds) {
  Enter("3");
  // Stops just before and just after the third second, which pins the first arrival to that
  // moment.
  RealMap::Step(2.9f);
  EXPECT_EQ(Guests(), 0U);
  RealMap::Step(0.3f);
  EXPECT_EQ(Guests(), 4U) << "the first of a group, and three friends for a private room";
  EXPECT_EQ(manager->Get<VehicleDirector>()->Vehicles().size(), 1U);
  RealMap::Step(13);
  EXPECT_GT(Guests(), 4U) << "the next group";
}

TEST_F(Director, ManyBaysAndPrivateRoomsBringManyCarsAndFriends) {
  Enter("3");
  // Ids are collected over the whole time because guests and cars come and go, and a count at the
  // end would miss those that have left.
  std::set<int> cars, friends;
  for (int second = 0; second < 100; ++second) {
    RealMap::Step(1, 0.1f);
    for (const auto& [id, car] : manager->Get<VehicleDirector>()->Vehicles())
      if (car->Kind().group == VehicleKind::Group::car) cars.insert(id);
    for (const auto& [id, guest] : manager->Get<GuestDirector>()->Guests())
      if (guest->GetCustomType() == CustomType::companionGambler) friends.insert(id);
  }
  EXPECT_GT(cars.size(), 1U);
  // One group brings three friends, so a fourth id means that a second group has come.
  EXPECT_GT(friends.size(), 3U);
}

TEST_F(Director, FriendsComeToPrivateRoomsBuiltMeanwhile) {
  game.Own("3", true);
  std::vector<std::shared_ptr<RegionData>> rooms;
  for (const auto& region : GlobalDataManater::Instance().GetMapData("3")->RegionDatas) {
    if (!region->RegionName.starts_with("nroom") && !region->RegionName.starts_with("viproom")) continue;
    // With a finish time far ahead, the private rooms are still being built when the map is
    // entered. This has to happen before entering, or the first friends would find them ready.
    region->m_buildFinishTime = 2e9;
    region->CalBuildTime();
    rooms.push_back(region);
  }
  ASSERT_TRUE(game.Enter("3"));
  manager = engine::Find("NPCManager");
  const auto friends = [this] {
    return std::ranges::count_if(manager->Get<GuestDirector>()->Guests(), [](const auto& guest) {
      return guest.second->GetCustomType() == CustomType::companionGambler;
    });
  };
  RealMap::Step(10);
  EXPECT_EQ(friends(), 0);
  // No message is fired: the changed time alone has to be noticed.
  for (const auto& room : rooms) room->m_buildFinishTime = 0;
  RealMap::Step(10);
  EXPECT_GE(friends(), 3);
}

TEST_F(Director, NobodyComesWhileTheWaysAreMade) {
  Enter("3");
  const Ref<Builder> builder = manager->Add<Builder>();
  // The messages go on for five seconds, longer than the three after which guests otherwise
  // appear. Each one puts the arrival off again.
  for (int i = 0; i < 100; ++i) {  // facilities are upgraded one after the other
    Fire("Msg_UpdateAIPoint", {i % 2 == 0 ? "bar" : "game_area"});
    RealMap::Step(0.05f, 0.05f);
  }
  EXPECT_EQ(Guests(), 0U);
  EXPECT_THAT(builder->built, testing::IsEmpty());
  RealMap::Step(4);
  // Fifty messages for each region end in one report each, given once the changes have stopped.
  EXPECT_THAT(builder->built, testing::ElementsAre("bar", "game_area")) << "staff find their new places in both";
  EXPECT_GT(Guests(), 0U);
}

TEST_F(Director, TheHouseIsHalfFullAtFirst) {
  Enter("3");
  // Half of 7 is rounded down to 3. The later capacity of 20 is taken over as the limit but brings
  // no further guests at once.
  Fire("Msg_UpdateCurrentCapacity", {7, false});
  RealMap::Step(1);
  EXPECT_EQ(Guests(), 3U);
  Fire("Msg_UpdateCurrentCapacity", {20, false});
  RealMap::Step(1);
  EXPECT_EQ(Guests(), 3U) << "only once";
  EXPECT_EQ(Parameters::RECEPTION_NUM, 20);
}

TEST_F(Director, AMapJustUnlockedBeginsEmpty) {
  Enter("3");
  // The first message says that the map is new, and that uses up the initial filling: the second,
  // without the flag, brings nobody either.
  for (const bool just_unlocked : {true, false}) {  // the second time an area is finished
    Fire("Msg_UpdateCurrentCapacity", {40, just_unlocked});
    RealMap::Step(1);
    EXPECT_EQ(Guests(), 0U);
  }
}

TEST_F(Director, AVampireKeepsTheCastlesDinersCompany) {
  Enter("101");
  const std::string area = DataAreaManager::GetRegionId("restaurant");
  // No cook brings no vampire, the first cook brings one, and the second adds no other.
  for (int cooks : {0, 1, 2}) {
    // The player's data is changed before the message is fired, so that whoever hears it reads the
    // new number of cooks.
    GlobalDataManater::Instance().GetCurMapData()->UpdateEmploy(area, cooks, cooks);
    Fire("Msg_employSuccess", {"restaurant", cooks, cooks});
    EXPECT_EQ(
        std::ranges::count_if(manager->Get<GuestDirector>()->Guests(),
                              [](const auto& guest) { return guest.second->GetCustomType() == CustomType::vampire; }),
        cooks > 0 ? 1 : 0)
        << cooks;
  }
}

TEST_F(Director, ThoseWhoLeftComeAgain) {
  Enter("3");
  // Picks a kind of normal guest by sex. No kind has "2", so asking for it yields nothing to
  // create from.
  const auto guest_of = [](const char* sex) {
    return NPCManager::OneOf(
        [sex](const NPCInfos& who) { return who.customType == CustomType::normalGambler && who.sex == sex; });
  };
  NPCManager& director = *manager->Get<NPCManager>();
  const Ref<Object> point = PointManager::GetMovePointTran("born_area", NPCPointType::BornPoint, false);
  const Ref<ActionBase> man = director.CreateNPC(guest_of("1"), "CustomBase", point);
  const Ref<ActionBase> woman = director.CreateNPC(guest_of("0"), "CustomBase", point);
  EXPECT_NE(man->GetId(), woman->GetId());
  EXPECT_EQ(woman->object()->Name(), "custom" + std::to_string(woman->GetId()));
  // The man is released twice, yet the pool holds two afterwards, not three.
  for (const Ref<ActionBase>& npc : {man, woman, man}) director.Release(npc);
  EXPECT_EQ(NPCPool::GetNpcList().size(), 2U);
  EXPECT_FALSE(man->ActiveInScene());
  // The woman is taken although the man waits in the pool too: only a character of the wanted kind
  // is reused.
  EXPECT_EQ(director.CreateNPC(guest_of("0"), "CustomBase", point), woman);
  EXPECT_TRUE(woman->ActiveInScene());
  EXPECT_FALSE(director.CreateNPC(guest_of("2"), "CustomBase", point)) << "no such template";
  EXPECT_FALSE(director.CreateNPC(guest_of("1"), "CustomBase", nullptr)) << "no way in";
  EXPECT_EQ(NPCPool::GetNpcList().size(), 1U) << "he waits on";
}

TEST_F(Director, AChangeOfMapLeavesNobodyBehind) {
  // Both maps are owned up front, since the change below happens while the first is running.
  for (const char* map : {"2", "3"}) game.Own(map, true);
  Enter("2");
  RealMap::Step(30, 0.1f);
  ASSERT_GT(Guests(), 0U);
  // Any object can stand in a queue; the manager is used here to leave an entry that the change of
  // map must clear.
  NPCQueued::AddQueuedPersion("gate", manager);
  ASSERT_TRUE(game.ChangeTo("3"));
  manager = engine::Find("NPCManager");
  EXPECT_EQ(Guests(), 0U);
  EXPECT_TRUE(NPCPool::GetNpcList().empty());
  EXPECT_EQ(NPCQueued::GetQueuedNumber("gate"), 0);
  EXPECT_EQ(Parameters::STOP_CAR_NUM, 0);
}

TEST(GroupSize, IsDrawnFromARange) {
  // Without two numbers joined by an underscore the answer is -1, which can't be mistaken for a
  // size.
  for (const char* none : {"", "3", "many"}) EXPECT_EQ(GuestDirector::GroupSize(none), -1) << none;
  EXPECT_EQ(GuestDirector::GroupSize("3_3"), 3);
  std::set<int> drawn;
  // Both ends of the range can be drawn. With 200 draws from three values, missing one is
  // practically impossible.
  for (int i = 0; i < 200; ++i) drawn.insert(GuestDirector::GroupSize("2_4"));
  EXPECT_THAT(drawn, testing::ElementsAre(2, 3, 4));
}

TEST(NPCQueued, KnowsWhoWaits) {
  engine::Engine::Start({"/tmp", "/tmp", "/tmp", "/tmp"});
  const Ref<Object> first = engine::NewObject("a"), second = engine::NewObject("b");
  EXPECT_FALSE(NPCQueued::IsFullQueued("bar", 0)) << "nobody has ever stood there";
  // The first guest is added twice and counted once.
  for (const Ref<Object>& guest : {first, second, first}) NPCQueued::AddQueuedPersion("bar", guest);
  EXPECT_EQ(NPCQueued::GetQueuedNumber("bar"), 2);
  EXPECT_TRUE(NPCQueued::IsFullQueued("bar", 2));
  Destroy(first);
  // One of the two is destroyed and the other taken out, so nobody is left: a destroyed object
  // doesn't count as waiting.
  NPCQueued::ReduceQueuedPersion("bar", second);
  EXPECT_EQ(NPCQueued::GetQueuedNumber("bar"), 0);
  // The queue now exists and is empty, so a limit of 0 is reached. Before anybody had stood there
  // the same question was answered with false.
  EXPECT_TRUE(NPCQueued::IsFullQueued("bar", 0));
  engine::Engine::Stop();
}
