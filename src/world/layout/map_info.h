#pragma once

#include "world/layout/region_save_info.h"

// A whole layout text.
struct MapInfo {
  std::vector<RegionSaveInfo> SaveRegionInfo;
  std::string MapMeshLength, MapMeshWidth;  // of the editor's grid
};

void from_json(const nlohmann::ordered_json& json, MapInfo& map);
void to_json(nlohmann::ordered_json& json, const MapInfo& map);
