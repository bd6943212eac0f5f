#pragma once

#include <vector>

#include "frame/tables/row.h"

// The limited-time activity as the calendar has it at this moment. There is one in the version without ads only.
struct Activity {
  enum class Stage { None, Announced, Open, Ranking };

  Stage stage = Stage::None;
  int number = 0;   // of its row, by which requests name it
  int seconds = 0;  // until the next stage
  Row row{};        // of table "ActivityCasino"

  static Activity Now();
  bool Here() const;                    // the player is on its map
  std::vector<Row> Milestones() const;  // of table "ActivityCasinoTask", by growing income
};
