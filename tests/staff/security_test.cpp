#include <gmock/gmock.h>

#include "tests/guests/full_house.h"
#include "ui/income_bar.h"

namespace {

// Notes where the patrol collects.
struct Watched : FullHouse {
  Watched() : FullHouse("2") {
    On("CreateEventProgressBar", [this](const engine::Values& args) {
      const auto bar = args.at(0).As<std::shared_ptr<IncomeBar>>();
      EXPECT_EQ(bar->area, "") << "nothing is earned";
      collected.push_back(bar->over->Get<ActionBase>()->GetEndPoint()->Get<PointRecord>()->regionName);
    });
  }
  std::vector<std::string> collected;
};

}  // namespace

TEST(Security, PatrolGoesRoundTheDealersAndThenToTheServiceTable) {
  Watched house;
  ASSERT_TRUE(house.Open());
  house.Run(10);
  EXPECT_THAT(house.collected, testing::IsEmpty()) << "there are no dealers";
  const auto place = PointManager::GetRoomMovePointsInfo("roulette", NPCPointType::StaffPoint, WorkType::daytime);
  place->Get<PointRecord>()->haveDayEmploy = true;
  EXPECT_TRUE(house.Await([&] { return house.collected.size() == 3; }, 300));
  EXPECT_THAT(house.collected, testing::ElementsAre("roulette", "service_table", "roulette"));
}
