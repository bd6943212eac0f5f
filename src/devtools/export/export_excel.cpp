/*
 * Builds the facility tables from the map layouts and writes them as two workbooks. ExportExcel
 * goes through the rows of table "Scene", loads each layout, lets FacilityRows number its things,
 * and sorts the results into two lists by map id. ExportMapDetails then writes each list below the
 * same head, first under a temporary name. Failures on the way end as exceptions, so paths are
 * returned only when both workbooks are in place.
 */
#include "devtools/export/export_excel.h"

#include <xlsxwriter.h>

#include <filesystem>
#include <stdexcept>

#include "devtools/editor/stage_files.h"
#include "frame/tables/row.h"
#include "world/layout/data_manager.h"
#include "world/models/facility_rows.h"

namespace fs = std::filesystem;

namespace {

// The last head row fills two of its five columns; the others are null pointers, which the writing
// loop must skip.
constexpr const char* kHead[][5] = {{"ID", "说明", "对应区域", "默认开放", "物品id"},
                                    {"id", "des", "regionId", "isOpen", "itemId"},
                                    {"start", "数据开始标签"}};

void WriteRow(lxw_worksheet* sheet, lxw_row_t excelIndex, const FacilityRow& row) {
  worksheet_write_number(sheet, excelIndex, 0, row.id, nullptr);
  worksheet_write_string(sheet, excelIndex, 1, row.des.c_str(), nullptr);
  worksheet_write_number(sheet, excelIndex, 2, row.regionId, nullptr);
  // Goes in as the number 1 or 0, not as a boolean cell.
  worksheet_write_number(sheet, excelIndex, 3, row.isOpen, nullptr);
  worksheet_write_number(sheet, excelIndex, 4, row.itemId, nullptr);
}

MapInfo LayoutOf(const std::string& id) {
  try {
    return stage_files::Layout(id);
  } catch (const std::exception& error) {
    // The original error needn't tell which of the many maps it came from, so the id is added.
    throw std::runtime_error("can't read the layout of map " + id + ": " + error.what());
  }
}

}  // namespace

std::vector<FacilityRow> FacilityRows(const MapDetails& map, int mapID) {
  std::vector<FacilityRow> rows;
  const auto add = [&](const RegionInfo& region) {
    const int area =
        Row::With("SceneArea", {{"scene_id", std::to_string(mapID)}, {"area_id", region.RegionName}}).Int("id");
    // Counts from 0 in each area, in the order of the layout: area 12 gets 1200, 1201, 1202.
    // Moving a thing within the list therefore changes its row number, and places 0 to 99 fit
    // before the numbers of area 13 begin.
    int place = 0;
    for (const auto& item : map.MapItemDetails.at(region.RegionName)) {
      const int level_one = LevelRow(item->ModelKeyID, 1).Int("item_id");
      rows.push_back({.id = area * 100 + place++,
                      .des = region.RegionName + " : " + DataManager::GetModelName(std::to_string(item->ModelType)),
                      .regionId = area,
                      .isOpen = item->ModelLevel < 1,
                      .itemId = item->ModelLevel ? item->ItemID : level_one});
    }
  };
  // Unlocked areas come before locked ones, and of the unlocked ones "other" gets no rows.
  for (const auto& region : map.UnlockRegionInfo)
    if (region->RegionName != "other") add(*region);
  for (const auto& region : map.LockRegionInfo) add(*region);
  return rows;
}

std::string ExportMapDetails(const std::vector<FacilityRow>& rows, const std::string& folder,
                             const std::string& excelName) {
  // The workbook grows beside the old one and takes its name only after closing without error, so
  // a failure leaves the old one as it was.
  const std::string file = folder + "/" + excelName + ".xlsx", fresh = file + ".new";
  std::error_code failed;
  fs::create_directories(folder, failed);
  if (failed) throw std::runtime_error("can't write to " + folder + ": " + failed.message());
  lxw_workbook* book = workbook_new(fresh.c_str());
  lxw_worksheet* sheet = workbook_add_worksheet(book, "csv");
  lxw_row_t next = 0;
  for (const auto& head : kHead) {
    for (lxw_col_t column = 0; column < 5; ++column)
      if (head[column]) worksheet_write_string(sheet, next, column, head[column], nullptr);
    ++next;
  }
  for (const FacilityRow& row : rows) WriteRow(sheet, next++, row);
  // Closing is what writes the file, and it frees the book even on an error; neither book nor
  // sheet may be used afterwards.
  const lxw_error error = workbook_close(book);
  if (error == LXW_NO_ERROR) fs::rename(fresh, file, failed);
  if (error == LXW_NO_ERROR && !failed) return file;
  // Must be put together before the next line, which reuses the error code. If closing failed, the
  // code is still clear and the reason comes from the library.
  const std::string reason = failed ? failed.message() : lxw_strerror(error);
  fs::remove(fresh, failed);
  throw std::runtime_error("can't write " + file + ": " + reason);
}

std::vector<std::string> ExportExcel(const std::string& folder) {
  std::vector<FacilityRow> resorts, limited;
  // All maps are read before the first workbook is written, so an unreadable layout stops the
  // export with both old files untouched.
  for (const Row& map : Rows("Scene")) {
    const int id = map.Int("id");
    // Map 100 still goes to the first workbook, map 101 to the second.
    std::vector<FacilityRow>& all = id < 101 ? resorts : limited;
    for (FacilityRow& row : FacilityRows(DataManager::Records(LayoutOf(map.Id())), id)) all.push_back(std::move(row));
  }
  return {ExportMapDetails(resorts, folder, "SceneAreaFacility"),
          ExportMapDetails(limited, folder, "SceneAreaFacilityMap")};
}
