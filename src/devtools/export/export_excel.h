#pragma once

#include <string>
#include <vector>

#include "world/layout/map_details.h"

// The tables of facilities, made from the layouts of the maps as designers have saved them: one row for each facility
// that an area may hold. Row numbers are those by which the game knows them.
struct FacilityRow {
  int id = 0;        // area id × 100 + its place in the area
  std::string des;   // "bar : model_jukebox"
  int regionId = 0;  // row of table "SceneArea"
  bool isOpen = false;
  int itemId = 0;  // row of table "SceneAreaFacilityLevel"
  bool operator==(const FacilityRow&) const = default;
};
std::vector<FacilityRow> FacilityRows(const MapDetails& map, int mapID);

// Writes "SceneAreaFacility.xlsx" for the resorts and "SceneAreaFacilityMap.xlsx" for the limited-time one, and answers
// their paths. Throws std::runtime_error with one clear line; a workbook that was there stays then.
std::vector<std::string> ExportExcel(const std::string& folder);
std::string ExportMapDetails(const std::vector<FacilityRow>& rows, const std::string& folder,
                             const std::string& excelName);
