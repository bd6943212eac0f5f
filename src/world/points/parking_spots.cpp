#include "world/points/parking_spots.h"

#include "world/map_rules.h"

std::vector<ParkingSpot> ParkingSpots(int itemID) {
  for (const map_rules::Map& map : map_rules::kMaps) {
    std::vector<ParkingSpot> spots;
    bool found = false;
    map_rules::ForEachBay(map.id, [&](int item, float x, float y, float z, float turn) {
      if (!found) spots.push_back({item, {x, y, z}, turn});
      found |= item == itemID;
    });
    if (found) return spots;
  }
  return {};
}
