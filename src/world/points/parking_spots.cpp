/*
 * Collects the parking places that a facility has gained up to a given level, in table order.
 */
#include "world/points/parking_spots.h"

#include "frame/tables/row.h"

std::vector<ParkingSpot> ParkingSpots(int itemID) {
  std::vector<ParkingSpot> spots;
  if (!Row("ParkingSpot", itemID)) return spots;
  // Ids that agree before their last two digits form one facility: 4103 takes rows 4101 to 4103,
  // but not 4104 or 4201.
  for (const Row& row : Rows("ParkingSpot"))
    if (const int item = row.Int("id"); item / 100 == itemID / 100 && item <= itemID)
      spots.push_back({item, {row.Float("x"), row.Float("y"), row.Float("z")}, row.Float("rot")});
  return spots;
}
