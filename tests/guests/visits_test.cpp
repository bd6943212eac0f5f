/*
 * Lets guests visit a simulated house and checks that they give back what they took: places in the
 * counts, VIP rooms and points. The Visits tests do this on several maps and end the visits in
 * three ways: by themselves, by Leave and by a change of map. The ChipCounter tests watch one
 * counter's limits on map 2. The counts are static, so the checks read them after letting time
 * run.
 */
#include <gmock/gmock.h>

#include "engine/drawing/mesh_renderer.h"
#include "tests/guests/full_house.h"
#include "ui/income_bar.h"
#include "world/characters/npc_queued.h"
#include "world/data_area_manager.h"
#include "world/points/region_reception.h"

namespace {

class Visits : public testing::TestWithParam<std::string> {};

// Uses EXPECT, so one run reports all leftovers, with the area or point they belong to. Points of
// type StaffPoint may stay in use.
void ExpectNothingTaken() {
  EXPECT_EQ(Parameters::CURRENT_RECEPTION_NUM, 0);
  EXPECT_EQ(Parameters::CURRENT_LINGER_NUM, 0);
  for (const auto& [area, served] : RegionReception::GetReceptionNpcList()) EXPECT_TRUE(served.empty()) << area;
  EXPECT_TRUE(RegionReception::GetVipRoomUseList().empty());
  for (const auto& [area, points] : PointManager::GetMovePointsTransList()) {
    if (area == "manager_area" || area == "racecourse") continue;  // the manager and the horses rest there
    for (const Ref<Object>& point : points) {
      const PointRecord& record = *point->Get<PointRecord>();
      EXPECT_TRUE(!record.useing || record.pointType == NPCPointType::StaffPoint) << point->Name();
    }
  }
}

// Pieces of a figure that can be seen.
std::vector<std::string> Visible(const Ref<CustomBase>& guest) {
  std::vector<std::string> parts;
  for (const auto& mesh : guest->object()->GetAllInChildren<engine::MeshRenderer>())
    if (mesh->ActiveInScene()) parts.push_back(mesh->object()->Name());
  return parts;
}

}  // namespace

// A hundred guests of all kinds, in all areas: everybody goes on, everybody goes home, and nothing stays taken.
TEST_P(Visits, EndAndLeaveEverythingFree) {
  FullHouse house(GetParam());
  ASSERT_TRUE(house.Open());
  Parameters::STAY_TIME = 120;
  for (int i = 0; i < 100; ++i) {
    house.Entrance(FullHouse::Door());
    house.Run(0.5f);
  }
  // Counts samples, not guests: somebody who stays 20 seconds in one region adds about four. Below
  // only the number of regions matters, which must be six or more.
  std::map<std::string, int> seen;
  for (int second = 0; second < 3600 && !house.guests.empty(); second += 5) {
    house.Run(5);
    for (const auto& [id, guest] : house.guests)
      if (guest->Place()) ++seen[guest->GetRegionName()];
  }
  EXPECT_GT(seen.size(), 5u);
  std::map<std::string, int> late;
  for (const auto& [id, guest] : house.guests) ++late[guest->GetRegionName()];
  EXPECT_THAT(late, testing::IsEmpty());
  ExpectNothingTaken();
}

// Whatever somebody does when it is sent home: it looks as it did when it came, and walks.
TEST_P(Visits, CanEndAtAnyMoment) {
  FullHouse house(GetParam());
  ASSERT_TRUE(house.Open());
  std::map<int, std::vector<std::string>> looks;
  for (int i = 0; i < 80; ++i) {
    const Ref<CustomBase> guest = house.Entrance(FullHouse::Door(), "chip_room", true);
    looks[guest->GetId()] = Visible(guest);
    house.Run(2);
  }
  // They came two seconds apart, so the first has been in for 160 seconds and the last for two.
  for (const auto& [id, guest] : house.guests) guest->Leave();
  house.Run(0.2f);
  for (const auto& [id, guest] : house.guests) EXPECT_EQ(Visible(guest), looks[id]) << guest->GetRegionName();
  // Checked while they may still be walking out: places must be free soon after Leave, not only
  // once the guest is gone.
  ExpectNothingTaken();
  EXPECT_TRUE(house.Await([&] { return house.guests.empty(); }, 400)) << house.guests.size() << " are still there";
}

TEST_P(Visits, EndWithTheMap) {
  FullHouse house(GetParam());
  ASSERT_TRUE(house.Open());
  for (int i = 0; i < 80; ++i) {
    house.Entrance(FullHouse::Door(), "chip_room", i % 2 == 0);
    house.Run(2);
  }
  const std::string next = GetParam() == "2" ? "3" : "2";
  house.Own(next, false);
  ASSERT_TRUE(house.ChangeTo(next));
  // Newcomers would take places again and spoil the check.
  support::NobodyComes();
  house.Step(5);
  ExpectNothingTaken();
}

// Its ring asks before or after the guest has gone in, and places may become free meanwhile.
TEST(ChipCounter, TakesMoneyFromThoseWhoComeIn) {
  struct Counter : MsgListener {
    Counter() {
      On("CreateEventProgressBar", [this](const Values& args) {
        if (const auto ring = args.at(0).As<std::shared_ptr<IncomeBar>>(); ring->may_enter) pays = ring->may_enter;
      });
    }
    std::function<bool()> pays;
  } counter;
  FullHouse house("2");
  // Clears pays first, or the wait would end at once with the previous guest's question. The
  // result is a copy, so it can still be asked after another guest has come.
  const auto next = [&] {
    counter.pays = nullptr;
    house.Entrance(FullHouse::Door());
    EXPECT_TRUE(house.Await([&] { return counter.pays != nullptr; }, 60));
    return counter.pays;
  };
  constexpr float kChanged = 11;  // seconds
  for (const bool ring_first : {false, true}) {
    SCOPED_TRACE(ring_first);
    // A reference to the limit itself, so ++places below really opens a place. The limit is one
    // above the present count: with nobody in it is 1, and the next guest is the last to fit.
    int& places = Parameters::RECEPTION_NUM = Parameters::CURRENT_RECEPTION_NUM + 1;
    const auto last_one = next();
    if (!ring_first) house.Run(kChanged);
    EXPECT_TRUE(last_one());
    EXPECT_EQ(Parameters::CURRENT_RECEPTION_NUM, places);
    const auto one_too_many = next();
    if (ring_first)
      EXPECT_FALSE(one_too_many());
    else
      house.Run(kChanged);
    ++places;
    house.Run(kChanged);
    // The refusal holds although a place is free by now, and the count shows that nobody has taken
    // it.
    EXPECT_FALSE(one_too_many());
    EXPECT_EQ(Parameters::CURRENT_RECEPTION_NUM, places - 1);
  }
}

TEST(ChipCounter, ServesOnlySoManyAtATimeAndLetsOnlySoManyWait) {
  FullHouse house("2");
  RegionReception::SetServed("chip_room", 2);
  for (int i = 0; i < 30; ++i) house.Entrance(FullHouse::Door());
  int served = 0, waiting = 0;
  for (int second = 0; second < 60; ++second) {
    house.Run(1);
    served = std::max(served, RegionReception::GetReception("chip_room"));
    waiting = std::max(waiting, NPCQueued::GetQueuedNumber("chip_room"));
  }
  EXPECT_EQ(served, 2);
  EXPECT_LE(waiting, ToInt(DataAreaManager::GetWaitPerNumValue("chip_room")));
}

// The map's id ends the test's name, as in Map/Visits.EndWithTheMap/101, so it must be unique and
// without signs such as a dash.
INSTANTIATE_TEST_SUITE_P(Map, Visits, testing::Values("1", "2", "3", "4", "5", "101"),
                         [](const auto& map) { return map.param; });
