#pragma once

#include <string>
#include <vector>

#include "engine/names.h"

// Somebody who shows the ways of the running map: each walk leads to another waypoint, picked at random.
class TestAI : public Component {
 public:
  static std::string Walk();  // answers where it goes, empty on a map without waypoints

 private:
  std::string GoOn();
  Task Follow(std::vector<int> way);

  int player_pos_index_ = 0;  // the waypoint that it was sent to
  TaskId walking_;
};
