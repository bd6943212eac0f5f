#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>

#include "server/player.h"

namespace server {

// The table at which all players bet on the same number. Rounds follow each other by the clock; requests/roulette.cpp
// pays them out.
struct Roulette {
  struct Round {
    int period = 0;
    int number = 0;
  };

  std::deque<Round> past;         // the newest last
  Seconds ends = 0;               // of the present round; 0 = nobody plays
  std::set<int> at_table;         // players by number
  std::set<std::string> betting;  // accounts that may have gold on the table
  Json winners = Json::array();   // of the last round, as the client gets them

  using Stakes = std::map<int, std::int64_t>;            // gold by key of the board
  std::map<std::string, std::map<int, Stakes>> earlier;  // by account and period
};

}  // namespace server
