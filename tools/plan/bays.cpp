/*
 * Collects a map's bays from the map rules and shifts them into scene coordinates.
 */
#include "tools/plan/bays.h"

namespace plan {

std::vector<Bay> Bays(const Map& map) {
  std::vector<Bay> bays;
  map_rules::ForEachBay(map.id, [&](int, float x, float y, float z, float turn) {
    bays.push_back({Vec{x, y, z} - Vec{map.shift_x, 0, map.shift_z}, turn});
  });
  return bays;
}

}  // namespace plan
