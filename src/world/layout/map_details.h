#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "world/layout/item_details.h"
#include "world/layout/region_info.h"

// The layout of the current map: its regions and what stands in each, built or not.
struct MapDetails {
  using Regions = std::vector<std::shared_ptr<RegionInfo>>;
  using Items = std::map<std::string, std::vector<std::shared_ptr<ItemDetails>>>;  // by region name

  Regions LockRegionInfo;    // in layout order
  Regions UnlockRegionInfo;  // in layout order, then in the order of unlocking
  Items MapItemDetails;      // an item's place in its list is part of its saved id
  Items MovePointDetails;    // waypoints: those of the layout, then those that items bring along
  Items NpcPointDetails;
};
