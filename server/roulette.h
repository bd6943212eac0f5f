#pragma once

#include <deque>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "server/player.h"

namespace server {

// The table at which all players bet on the same number. Rounds follow each other by the clock; `SettleRound` in
// requests/roulette.cpp pays them out.
struct Roulette {
  using Stakes = std::map<int, int>;  // gold by key of the betting board

  struct Round {
    int period = 0;
    int number = 0;  // 37 is the double zero
  };

  std::deque<Round> past;                                // the newest last
  Seconds ends = 0;                                      // of the present round; 0 = nobody has played yet
  std::map<std::string, Stakes> stakes;                  // by account
  std::map<std::string, std::map<int, Stakes>> earlier;  // by account and period
  std::set<int> at_table;                                // players by number
  Json winners = Json::array();                          // of the last round, as the client gets them

  int Period() const { return past.empty() ? 1 : past.back().period + 1; }
  int Last() const { return past.empty() ? 0 : past.back().number; }
};

// The keys that win with a number, and how often each gives back its stake.
std::map<int, int> WinningKeys(int number);

}  // namespace server
