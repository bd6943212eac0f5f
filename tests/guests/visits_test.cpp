#include <gmock/gmock.h>

#include "guests/data_area_manager.h"
#include "tests/guests/full_house.h"
#include "world/points/region_reception.h"

class Visits : public testing::TestWithParam<std::string> {};

// A hundred guests of all kinds, in all areas: everybody goes on, everybody goes home, and nothing stays taken.
TEST_P(Visits, EndAndLeaveEverythingFree) {
  FullHouse house(GetParam());
  ASSERT_TRUE(house.Open());
  Parameters::STAY_TIME = 120;
  for (int i = 0; i < 100; ++i) {
    house.Entrance(PointManager::GetMovePointTran("born_area", NPCPointType::BornPoint, false));
    house.Run(0.5f);
  }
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
  EXPECT_EQ(Parameters::CURRENT_RECEPTION_NUM, 0);
  EXPECT_EQ(Parameters::CURRENT_LINGER_NUM, 0);
  for (const auto& [area, served] : RegionReception::GetReceptionNpcList()) EXPECT_TRUE(served.empty()) << area;
  EXPECT_TRUE(RegionReception::GetVipRoomUseList().empty());
  for (const auto& [area, points] : PointManager::GetMovePointsTransList())
    for (const Ref<Object>& point : points) EXPECT_FALSE(point->Get<PointRecord>()->useing) << point->Name();
}

INSTANTIATE_TEST_SUITE_P(Map, Visits, testing::Values("1", "2", "3", "4", "5", "101"),
                         [](const auto& map) { return map.param; });
