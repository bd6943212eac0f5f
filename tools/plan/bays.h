#pragma once

#include <string_view>
#include <vector>

#include "tools/plan/geometry.h"
#include "world/map_rules.h"

namespace plan {

// Where a vehicle stands, in scene coordinates.
struct Bay {
  Vec at;
  double yaw = 0;
};
std::vector<Bay> Bays(const map_rules::Map& map);

}  // namespace plan
