#pragma once

#include <vector>

#include "world/layout/item_info.h"

// One cell of a region in layout metres.
struct AreaMeshData {
  int x = 0, y = 0, z = 0;
  std::string name;
};

// One region as a layout text has it.
struct RegionSaveInfo {
  std::string RegionName{};  // column "area_id" of table "SceneArea"; "other": items outside all regions
  int RegionLevel = 0;
  std::vector<::AreaMeshData> AreaMeshData{};
  std::vector<ItemInfo> MapItemData{};
  std::vector<ItemInfo> MovePointData{};  // waypoints
  std::vector<ItemInfo> NpcPointData{};   // always empty
  bool Look = false;                      // starts locked
  bool BeFullOf = false;
  int ShowLevel = 0;
};

void from_json(const nlohmann::ordered_json& json, AreaMeshData& cell);
void to_json(nlohmann::ordered_json& json, const AreaMeshData& cell);
void from_json(const nlohmann::ordered_json& json, RegionSaveInfo& region);
void to_json(nlohmann::ordered_json& json, const RegionSaveInfo& region);
