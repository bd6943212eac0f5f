#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>

#include "server/player.h"

namespace server {

// The table at which all players bet on the same number. Rounds follow each other by the clock; requests/roulette.cpp
// pays them out.
struct Roulette {
  using Stakes = std::map<int, std::int64_t>;  // gold by key of the board

  Seconds ends = 0;               // of the present round; 0 = nobody plays
  std::set<int> at_table;         // players by number
  std::set<std::string> betting;  // accounts that may have gold on the table

  // What those at the table know: how many they are, when the round ends, and all stakes.
  std::pair<std::size_t, Seconds> told_state;
  Stakes told_stakes;
};

}  // namespace server
