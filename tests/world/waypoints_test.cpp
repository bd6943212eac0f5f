/*
 * Checks the waypoints of a map and the services around them: how points are made, named, taken
 * and given back, which rooms are in use, how areas are sorted by kind, and how weights decide a
 * choice. A test describes regions with Region and AddPoint, opens the map, and asks the static
 * managers. Points added later with Grow turn up only after another AddMovePathPoints.
 * PointManager, RegionReception and DataAreaManager keep their state between calls, so the fixture
 * clears them at the end.
 */
#include <gmock/gmock.h>

#include "frame/buses/msg_listener.h"
#include "tests/world/map_test.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/points/region_reception.h"
#include "world/probability_util.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Kind = NPCPointType;

namespace {

class Waypoints : public MapTest {
 protected:
  Waypoints() {
    // The row number serves as the region's id: viproom_1 is in row 3, and AreasOfAMapByKind reads
    // "3" back.
    rows = {"SceneArea 1 scene_id=5 area_id=bar",          "SceneArea 2 scene_id=5 area_id=roulette",
            "SceneArea 3 scene_id=5 area_id=viproom_1",    "SceneArea 4 scene_id=5 area_id=viproom_2",
            "SceneArea 5 scene_id=5 area_id=guest_room_1", "SceneArea 6 scene_id=5 area_id=future_race"};
  }
  ~Waypoints() override {
    PointManager::OnDispose();
    RegionReception::OnDispose();
    DataAreaManager::OnDispose();
  }

  // For tests about points. Those that only need regions call Open alone.
  void OpenWithPoints() {
    Open();
    DataAreaManager::GetAllVIPAreaName();
    PointManager::AddMovePathPoints();
  }
  // One entry can hold several places, split by "|", each written as x,y,z. They share the entry's
  // kind and differ by their index.
  static void AddPoint(RegionSaveInfo& region, Kind kind, const std::string& places) {
    region.MovePointData.push_back(Entry(900000 + static_cast<int>(kind), 0, 0, places, region.RegionName));
  }
  // As if the player had built something there.
  static void Grow(const std::string& region, Kind kind, engine::Vec3 place, const std::string& relation = "") {
    // This only reaches the DataManager; the waypoint itself is made by the next
    // AddMovePathPoints.
    ItemDetails point;
    point.ModelType = static_cast<int>(kind);
    point.StartPosition = {place};
    point.RegionName = region;
    point.RelationID = relation;
    DataManager::Instance().AddPoint(point);
  }
  // A reference to the point's own record, so a test that writes to it changes the point.
  static PointRecord& Record(Ref<Object> point) { return *point->Get<PointRecord>(); }
  static Lines Names(const PointManager::Points& points) {
    Lines names;
    for (const Ref<Object>& point : points) names.push_back(point->Name());
    return names;
  }
};

}  // namespace

TEST_F(Waypoints, GrowWithTheMapAndKeepTheirNumbers) {
  RegionSaveInfo& bar = Region("bar");
  AddPoint(bar, Kind::LineUpPoint, "1,0,1");
  AddPoint(bar, Kind::MovePoint, "2,0,1|3,0,1|4,0,1");
  // Made with `true`, and none of its points turns up in the list below.
  AddPoint(Region("roulette", true), Kind::MovePoint, "9,0,9");
  OpenWithPoints();
  // A name is the region, the number of the entry and the index within it: "bar12" is the third
  // place of bar's second entry.
  EXPECT_THAT(Names(PointManager::GetPathPontsList()), ElementsAre("bar00", "bar10", "bar11", "bar12"));
  // Points are kept relative to the shifted map and 0.7 above the place given in the data.
  EXPECT_EQ(PointManager::GetMovePointByName("bar", "bar11")->LocalPosition(),
            engine::Vec3(3, 0, 1) - ModelManager::GetMapShiftPos() + engine::Vec3(0, 0.7f, 0));

  Grow("bar", Kind::SofaPoint, {5, 0, 5});
  Grow("bar", Kind::SofaPoint, {6, 0, 5});
  // Each thing built is an entry of its own, so two sofas give bar20 and bar30, not bar20 and
  // bar21.
  EXPECT_THAT(Names(PointManager::AddMovePathPoints()),
              ElementsAre("bar00", "bar10", "bar11", "bar12", "bar20", "bar30"));
  EXPECT_THAT(PointManager::AddMovePathPoints(), SizeIs(6)) << "nothing is new";

  PointManager::OnDispose();
  EXPECT_FALSE(engine::Find("PointParent"));
  // After disposal a search comes back empty-handed instead of failing.
  EXPECT_FALSE(PointManager::GetMovePointTran("bar", Kind::SofaPoint, true));
  EXPECT_FALSE(PointManager::GetQueuedPointTran("bar"));
}

TEST_F(Waypoints, InVipRoomsOnlyTheSeatsOfTablesCount) {
  // The same point in both regions, without a relation: bar keeps it, the VIP room does not.
  for (const char* name : {"viproom_1", "bar"}) AddPoint(Region(name), Kind::GuestPoint, "1,0,1");
  OpenWithPoints();
  Grow("viproom_1", Kind::GuestPoint, {3, 0, 3}, "303");
  PointManager::AddMovePathPoints();
  PointManager::AddMovePathPoints();
  // The seat with relation "303" is the room's second entry. The point left out keeps number 0, so
  // this one is "viproom_1" plus "10". Two calls in a row have not doubled it.
  EXPECT_THAT(Names(PointManager::GetPathPontsList()), ElementsAre("bar00", "viproom_110"));
}

TEST_F(Waypoints, AreTakenAndGivenBack) {
  RegionSaveInfo& bar = Region("bar");
  AddPoint(bar, Kind::GuestPoint, "1,0,0|2,0,0|3,0,0");
  AddPoint(bar, Kind::SofaPoint, "4,0,0");
  OpenWithPoints();
  // Looks at the region anew on each call; it is the only one, so front() is bar.
  const auto full = [] { return DataManager::Instance().MapDetails.UnlockRegionInfo.front()->BeFullOf; };

  // The third argument decides whether the point is taken or only looked at.
  const Ref<Object> first = PointManager::GetMovePointTran("bar", Kind::GuestPoint, true, false);
  EXPECT_EQ(first->Name(), "bar00");
  EXPECT_TRUE(Record(first).useing);
  EXPECT_EQ(PointManager::GetMovePointTran("bar", Kind::GuestPoint, false, false)->Name(), "bar01") << "only looks";
  EXPECT_FALSE(full());

  std::vector<Ref<Object>> taken;
  // Accepts either kind and ends when nothing is free: two guest points and the sofa are left
  // after the first was taken.
  while (const Ref<Object> point = PointManager::GetMovePointTran("bar", Kind::GuestPoint, Kind::SofaPoint, true))
    taken.push_back(point);
  EXPECT_THAT(taken, SizeIs(3));
  EXPECT_TRUE(full());
  PointManager::ResetMovePointTran(taken[1]);
  EXPECT_FALSE(full());
  // It is the only free point in the region, so asking for its kind must bring back this very one.
  EXPECT_EQ(PointManager::GetMovePointTran("bar", Record(taken[1]).pointType, true), taken[1]);
  PointManager::ResetMovePointTran(nullptr);
  int bays = 0;
  PointManager::GetParkingPointNum("bar", bays);
  // Four points exist and all are taken again by now; the sofa is the one that is not counted.
  EXPECT_EQ(bays, 3) << "taken ones count";
}

TEST_F(Waypoints, TheNearestFreeOneIsTheLastOfEqualOnes) {
  RegionSaveInfo& bar = Region("bar");
  AddPoint(bar, Kind::MovePoint, "0,0,0");
  // Two points lie 2 away on either side and the third lies 9 away. Of the equal ones the later
  // wins, so the order is bar11, bar10, bar12, each marked as used before the next search.
  AddPoint(bar, Kind::GetOffPoint, "2,0,0|-2,0,0|9,0,0");
  OpenWithPoints();
  const Ref<Object> here = PointManager::GetMovePointByName("bar", "bar00");
  const auto nearest = [&] { return PointManager::GetNearPointByPointType(here, Kind::GetOffPoint); };
  for (const char* name : {"bar11", "bar10", "bar12"}) {
    EXPECT_EQ(nearest()->Name(), name);
    Record(nearest()).useing = true;
  }
  // With nothing free the search returns its starting point, not null, so a caller can tell only
  // by comparing.
  EXPECT_EQ(nearest(), here) << "none is free";
}

TEST_F(Waypoints, EachShiftHoldsAPlaceOfWorkByItself) {
  AddPoint(Region("roulette"), Kind::StaffPoint, "1,0,0|2,0,0");
  OpenWithPoints();
  // Turns "no place" into an empty name, so the checks can compare text.
  const auto free = [](WorkType shift) {
    const Ref<Object> point = PointManager::GetRoomMovePointsInfo("roulette", Kind::StaffPoint, shift);
    return point ? point->Name() : "";
  };
  const Ref<Object> place = PointManager::GetMovePointByName("roulette", "roulette00");
  // Fills the place for the day only; the night shift still gets it as its first choice.
  Record(place).haveDayEmploy = true;
  EXPECT_EQ(free(WorkType::daytime), "roulette01");
  EXPECT_EQ(free(WorkType::night), "roulette00");
  PointManager::ResetPointWorkType(place, WorkType::daytime);
  EXPECT_EQ(free(WorkType::daytime), "roulette00");
  EXPECT_THAT(PointManager::GetDealerPoints(), IsEmpty());
  // Being in use is what makes a place count for the dealers.
  Record(place).useing = true;
  EXPECT_THAT(PointManager::GetDealerPoints(), ElementsAre(place));
}

TEST_F(Waypoints, RoomsInUseAreNotOffered) {
  for (const char* name : {"bar", "viproom_1", "viproom_2"}) Region(name);
  Region("guest_room_1", true);
  Open();
  // No count can be -1, so this value means that no message has come since it was set.
  int told = -1;
  struct Hearer : MsgListener {
    // Keeps a reference to `told`, which is declared first and therefore outlives the listener.
    explicit Hearer(int& rooms) {
      On("Msg_UpdateUsedRoomNum", [&rooms](const Values& args) { rooms = args.at(0).As<int>(); });
    }
  } hearer(told);

  // Part of a name is enough: "room" fits viproom_1, while "guest_room" fits only the region made
  // with `true`.
  EXPECT_TRUE(PointManager::IsOpen("room"));
  EXPECT_FALSE(PointManager::IsOpen("guest_room"));
  RegionReception::AddVipRoom("viproom_1");
  EXPECT_EQ(told, 1);
  told = -1;
  RegionReception::AddVipRoom("viproom_1");
  EXPECT_EQ(told, -1) << "it was in use already";
  // Asked twenty times, since a choice by chance between two rooms could be right once by luck.
  for (int i = 0; i < 20; ++i) EXPECT_EQ(PointManager::GetCorrectRegionName("viproom"), "viproom_2");
  EXPECT_TRUE(RegionReception::VipRoomAreaCanUsing("viproom"));
  RegionReception::AddVipRoom("viproom_2");
  EXPECT_FALSE(RegionReception::VipRoomAreaCanUsing("viproom"));
  EXPECT_EQ(PointManager::GetCorrectRegionName("viproom"), "");
  RegionReception::ReduceVipRoom("viproom_2");
  EXPECT_EQ(told, 1);
  // A region that was never taken as a VIP room leaves the count at 1.
  RegionReception::ReduceVipRoom("bar");
  EXPECT_EQ(told, 1);
}

TEST_F(Waypoints, ARegionCountsWhomItServes) {
  const Ref<Object> anna = engine::NewObject("anna"), ben = engine::NewObject("ben");
  RegionReception::AddReception("bar", anna);
  // The same person twice counts once, so a repeated call does no harm, and a single
  // ReduceReception is enough to let her go.
  RegionReception::AddReception("bar", anna);
  EXPECT_EQ(RegionReception::GetReception("bar"), 1);
  RegionReception::AddReception("bar", ben);
  RegionReception::ReduceReception("bar", anna);
  EXPECT_EQ(RegionReception::GetReception("bar"), 1);
  EXPECT_EQ(RegionReception::GetReception("spa"), 0);
  // ElementsAre allows just one entry, so earlier messages are taken away first.
  TakeLog();
  RegionReception::ReduceReception("spa", ben);
  EXPECT_THAT(log, ElementsAre(testing::HasSubstr("not reception num:spa")));
}

TEST_F(Waypoints, AreasOfAMapByKind) {
  for (const char* name : {"bar", "roulette", "viproom_1"}) Region(name);
  Open();
  using Areas = DataAreaManager;
  // Of the three regions on this map only roulette is for games.
  EXPECT_THAT(Areas::GetAllPlayGameAreaName(), ElementsAre("roulette"));
  struct Case {
    bool (*test)(std::string_view);
    const char* name;
    bool fits;
  };
  // The tests go by the name alone: "roul" is enough, an ending such as "_2" does not matter, and
  // the map need not have such a region.
  for (const Case& c : {Case{Areas::IsPlayPokerArea, "poker", true},
                        {Areas::IsPlayPokerArea, "roul", true},
                        {Areas::IsPlayPokerArea, "bar", false},
                        {Areas::IsPlayGameArea, "roulette_2", true},
                        {Areas::IsPlayServiceArea, "service", true},
                        {Areas::IsPlayServiceArea, "roulette", false},
                        {Areas::IsPlayVipRoomArea, "viproom_2", true},
                        {Areas::IsPlayVipRoomArea, "bar", false}})
    EXPECT_EQ(c.test(c.name), c.fits) << c.name;
  EXPECT_EQ(Areas::GetRegionId("viproom_1"), "3");
  EXPECT_EQ(Areas::GetCustomerNumValue("bar"), 0) << "an empty cell";
  // No areas at all do not count as all of them.
  EXPECT_FALSE(Areas::IsPlayAllServiceArea({}));
  EXPECT_FALSE(Areas::IsPlayAllServiceArea({"bar"})) << "this map has more";
  // future_race was not made as a region here but stands in the SceneArea rows, and that is enough
  // to be required.
  EXPECT_TRUE(Areas::IsPlayAllServiceArea({"bar", "future_race"}));
}

TEST_F(Waypoints, WeightsDecideAChoice) {
  // The weights are text and count against each other: 30 to 10 gives bar three draws in four. A
  // weight of 0 is never drawn, and cellar, which has none, is logged and passed over.
  const std::map<std::string, std::string> weights{{"bar", "30"}, {"spa", "10"}, {"roof", "0"}};
  std::map<std::string, int> drawn;
  for (int i = 0; i < 4000; ++i)
    ++drawn[ProbabilityUtil::GetRegionByProbability({"cellar", "bar", "roof", "spa"}, weights)];
  EXPECT_THAT(drawn, SizeIs(2));
  // Chance moves this number by about 27 either way, so 200 leaves ample room for bad luck.
  EXPECT_NEAR(drawn["bar"], 3000, 200);
  EXPECT_THAT(log, testing::Contains(testing::HasSubstr("房间信息里没有该房间:cellar")));
  // If no candidate has any weight the answer is an empty name, which callers have to expect.
  EXPECT_EQ(ProbabilityUtil::GetRegionByProbability({"roof", "cellar"}, weights), "");
}
