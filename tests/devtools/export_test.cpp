/*
 * Numbers the facilities of each scene from its layout and compares them with the game's own
 * table, then writes the workbooks and makes the writing fail.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "devtools/export/export_excel.h"
#include "engine/assets/files.h"
#include "frame/tables/row.h"
#include "tests/support/fresh_folder.h"
#include "tests/world/real_map.h"
#include "world/layout/file_system_manager.h"

namespace fs = std::filesystem;

TEST(ExportExcel, NumbersFacilitiesAsTheGamesTableDoes) {
  const RealMap game;
  size_t rows = 0;
  for (const Row& map : Rows("Scene")) {
    const auto layout = FileSystemManager::GetInstance().GetMapData("Map" + map.Id());
    for (const FacilityRow& row : FacilityRows(DataManager::Records(*layout), map.Int("id"))) {
      const Row known("SceneAreaFacility", row.id);
      EXPECT_EQ(row, (FacilityRow{ToInt(known.Id()), known.Text("des"), known.Int("regionId"), known.Bool("isOpen"),
                                  known.Int("itemId")}));
      ++rows;
    }
  }
  // The loop can't notice a table row that no layout yields; the equal count rules that out.
  EXPECT_EQ(rows, Rows("SceneAreaFacility").size());
}

TEST(ExportExcel, WritesWorkbooksAndLeavesOldOnesWhenItCant) {
  const RealMap game;
  const std::string folder = (FreshFolder() / "new/folder").string();
  const std::vector<std::string> files = ExportExcel(folder);
  ASSERT_EQ(files.size(), 2u);
  // An xlsx file is a zip archive, and those begin with PK.
  EXPECT_TRUE(engine::ReadFile(files[0])->starts_with("PK"));
  EXPECT_GT(fs::file_size(files[0]), fs::file_size(files[1]));

  // A folder of that name stands in the way of the workbook.
  fs::create_directory(folder + "/Taken.xlsx");
  EXPECT_THROW(ExportMapDetails({}, folder, "Taken"), std::runtime_error);
  EXPECT_THROW(ExportExcel("/proc/none"), std::runtime_error);
  // Two workbooks and the folder Taken.xlsx: the failed attempts left nothing else behind.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), fs::directory_iterator()), 3);
}
