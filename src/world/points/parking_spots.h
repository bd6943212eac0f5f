#pragma once

#include <vector>

#include "engine/math.h"

// Where vehicles stand at a car park or a landing: every level of the facility beyond the first adds one place.
struct ParkingSpot {
  int itemID;             // level row that adds it
  engine::Vec3 position;  // as layouts have it
  float angle;            // degrees about y
};

// The places of that level and those below it, the first one first; none for other items.
std::vector<ParkingSpot> ParkingSpots(int itemID);
