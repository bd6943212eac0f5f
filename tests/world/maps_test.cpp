/*
 * Opens the packed maps one by one, first as a new player and then with everything built and
 * upgraded, and requires that loading succeeds and logs no complaint.
 */
#include <gmock/gmock.h>

#include "frame/tables/row.h"
#include "tests/world/real_map.h"

namespace {

// Every map as it is packed, in its own scene.
class Maps : public testing::TestWithParam<std::string> {
 protected:
  Maps() {
    engine::SetLogLevel(engine::LogLevel::Info);
    engine::SetLogSink([this](engine::LogLevel level, std::string_view text) {
      // A model that can't be created is reported at Info, so the log level has to let Info
      // through and the text is matched here.
      if (level != engine::LogLevel::Info || text.starts_with("Creat Model Error")) complaints.emplace_back(text);
    });
  }
  // Members are destroyed in reverse order, complaints before game; without this, a message logged
  // while game closes would reach a dead vector.
  ~Maps() override { engine::SetLogSink({}); }

  RealMap game;
  std::vector<std::string> complaints;
};

}  // namespace

TEST_P(Maps, OpenAsANewPlayerFindsThem) {
  EXPECT_TRUE(game.Enter(GetParam()));
  EXPECT_THAT(complaints, testing::IsEmpty());
  EXPECT_FALSE(DataManager::Instance().MapDetails.UnlockRegionInfo.empty());
}

TEST_P(Maps, OpenWithEverythingBuiltAndUpgraded) {
  game.Own(GetParam(), true);
  EXPECT_TRUE(game.Enter(GetParam()));
  EXPECT_THAT(complaints, testing::IsEmpty());
  const MapDetails& map = DataManager::Instance().MapDetails;
  EXPECT_TRUE(map.LockRegionInfo.empty());
  int items = 0;
  for (const auto& [region, list] : map.MapItemDetails) {
    for (const DataManager::Item& item : list) {
      ++items;
      EXPECT_EQ(item->ModelLevel, Row("SceneAreaFacilityLevel", item->ItemID).Int("lv_max"))
          << region << " " << item->ItemID;
    }
  }
  // Without any items the loop above would pass with nothing checked.
  EXPECT_GT(items, 50);
}

INSTANTIATE_TEST_SUITE_P(Packed, Maps, testing::Values("1", "2", "3", "4", "5", "101"),
                         [](const auto& map) { return map.param; });
