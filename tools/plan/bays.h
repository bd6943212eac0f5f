#pragma once

#include <vector>

#include "tools/plan/site.h"

namespace plan {

// Where a vehicle stands, in scene coordinates.
struct Bay {
  Vec at;
  double yaw = 0;
};
std::vector<Bay> Bays(const Map& map);

}  // namespace plan
