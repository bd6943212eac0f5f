#pragma once

#include <string>

// A region of the current map.
struct RegionInfo {
  std::string RegionName;
  int RegionLevel = 0;
  bool Look = false;  // was locked when the layout was loaded
  float UnlockPrice = 0;
  bool BeFullOf = false;  // no waypoint is free
  int ShowLevel = 0;
};
