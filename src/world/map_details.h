#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "world/item_details.h"

// The layout of the current map: what stands in each region, built or not.
struct MapDetails {
  using Items = std::map<std::string, std::vector<std::shared_ptr<ItemDetails>>>;  // by region name

  Items MapItemDetails, MovePointDetails, NpcPointDetails;
};
