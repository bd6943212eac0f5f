#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

// One item or waypoint as a layout text has it. Numbers of a position are parted by ",", positions by "|".
struct ItemInfo {
  int ModelType = 0;            // item: row of table "Model"; waypoint: 900000 + its kind
  int ItemID = 0;               // row of table "SceneAreaFacilityLevel"
  int ModelKeyID = 0;           // the facility's family there ("list_id")
  int ModelLevel = 0;           // 0: not built yet
  std::string StartPosition{};  // "x,y,z"; a waypoint may have several
  std::string StartRotation{};  // "x,y,z,w"
  std::string StartScale{};     // "x,y,z"
  std::string RelationID{};     // key of the table that it belongs to; empty: free
  std::string RegionName{};
};

void from_json(const nlohmann::ordered_json& json, ItemInfo& item);
void to_json(nlohmann::ordered_json& json, const ItemInfo& item);
