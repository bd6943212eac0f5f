#pragma once

#include <string>
#include <vector>

#include "frame/tables/row.h"
#include "ui/award.h"

// A reward for what the player has earned on the activity's map: a row of table "ActivityCasinoTask". The first one is
// only where the way begins.
struct Milestone {
  int number = 0;  // from 1 on, by which the server knows it
  int target = 0;  // income
  int next = 0;    // of the one after it; 0 for the last
  Row row{};

  bool Reached() const;
  bool Claimed() const;
  float TowardsNext() const;  // 0 to 1
  Award Reward() const;       // number 0: none
  bool RewardWaits() const { return number > 1 && Reached() && !Claimed(); }
};

// The limited-time activity as the calendar has it at this moment. There is one in the version without ads only.
struct Activity {
  enum class Stage { None, Announced, Open, Ranking };

  Stage stage = Stage::None;
  int number = 0;   // of its row, by which requests name it
  int seconds = 0;  // until the next stage
  Row row{};        // of table "ActivityCasino"

  static Activity Now();
  bool Here() const;                          // the player is on its map
  std::vector<Milestone> Milestones() const;  // by growing income

  static std::string Income();   // what the player has earned there, to be shown
  static std::string WayBack();  // the map that the player came from
};
