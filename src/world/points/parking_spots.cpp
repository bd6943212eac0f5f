#include "world/points/parking_spots.h"

#include "world/map_rules.h"

std::vector<ParkingSpot> ParkingSpots(int itemID) {
  std::vector<ParkingSpot> spots;
  bool found = false;
  map_rules::ForEachBay(std::to_string(itemID / 1'000'000), [&](int item, float x, float y, float z, float turn) {
    if (!found) spots.push_back({item, {x, y, z}, turn});
    found |= item == itemID;
  });
  return found ? spots : std::vector<ParkingSpot>();
}
