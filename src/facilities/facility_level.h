#pragma once

#include <string>
#include <vector>

// One placed facility of an area at one of its levels: a row of table "SceneAreaFacilityLevel" with its texts.
struct FacilityLevel {
  enum Profit { None, Cash, Oxygen, Time };

  int facilitiesId = 0;         // area id × 100 + the item's place in the area
  int itemId = 0;               // level row; 0 when there is no such level
  int level = 0, maxLevel = 0;  // 0: not built yet, the values are those of the first level
  bool forDiamonds = false;     // the price
  float upPrice = 0;            // after the player's cards
  int consume = 0;              // oxygen
  int profitType = None;
  float profit = 0;
  bool needsStaff = false;  // a table
  std::string icon, name, describe;

  explicit operator bool() const { return itemId != 0; }
  bool Built() const { return level > 0; }
};

// What stands in an area, in the order of the layout; empty for an unknown one.
std::vector<FacilityLevel> FacilitiesOf(const std::string& area);
FacilityLevel NextLevel(const FacilityLevel& facility);  // empty when it is complete

// Share of all levels that the area's facilities have reached.
float UpgradeProgress(const std::vector<FacilityLevel>& facilities);
