#pragma once

#include <string>

#include "engine/names.h"
#include "world/points/npc_point_type.h"

// What a waypoint marker is, and who holds it.
class PointRecord : public Component {
 public:
  bool useing = false;  // taken by a character
  std::string regionName;
  int modelType = 0;   // as the layout has it
  float passTime = 2;  // seconds that a vehicle waits here
  int pathId = 0;      // number in the graph built last
  NPCPointType pointType = NPCPointType::Null;
  std::string relationID;        // key of the table that it belongs to
  bool haveNightEmploy = false;  // held by staff of that shift
  bool haveDayEmploy = false;
  bool right = false;  // sightseeing: a photo spot of the second group
};
