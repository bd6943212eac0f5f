#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

// One facility of a region at its present level.
struct ItemData {
  ItemData() = default;
  explicit ItemData(const nlohmann::ordered_json& data);  // keys "i" facility id, "l" level; throws when one is missing
  ItemData(std::string id, int level);

  std::string Id;      // row of table "SceneAreaFacility"
  std::string ItemId;  // row of table "SceneAreaFacilityLevel"; "0" when the level has none
  int Level = 0;
};
