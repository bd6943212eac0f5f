#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Gold on one key of the betting board.
struct Bets {
  int ID = 0;
  int64_t Amount = 0;
};

using BetsByKey = std::map<int, int64_t>;

// What the server tells with each new round.
struct RouletteInfo {
  int LastWinNum = 0;
  int Players = 0;
  int Time = 0;                    // seconds until the next result
  std::vector<int> LastNumList{};  // the newest last
  BetsByKey BetsInfo{};            // of all players

  static bool Read(const std::string& json, RouletteInfo& info);  // false, and nothing changes, when it is none
};

std::vector<Bets> ReadBets(const std::string& json);  // nothing when it is no list
int64_t GoldOn(const BetsByKey& bets, int key);
int64_t SumOf(const BetsByKey& bets);
