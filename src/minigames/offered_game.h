#pragma once

#include <string>
#include <vector>

#include "engine/names.h"

// One of the puzzles that the server offers, at the level that it has chosen.
struct OfferedGame {
  enum Kind { Pipes = 1, Spy = 2, House = 3 };  // as the server numbers them
  int kind = 0, level = 1;

  explicit OfferedGame(int kind, int level) : kind(kind), level(level) {}
  int Pay(const char* column) const;         // "money" for solving it, paid twice; "fail" with a helper; "diamonds"
  std::string Words(const char* key) const;  // "Title" is the text game01Title
  // Net_RepairPipesHint and Net_RepairPipesFinish, with what is asked for.
  std::vector<std::string> Request(const char* id, const char* what) const;
};

// Opens its page, which is given the kind and the level.
void PlayGame(const OfferedGame& game);
// The one way out of every puzzle, whether solved or left to a helper: its page goes, and the one comes that settles it
// with the server.
void EndGame(const OfferedGame& game, bool solved);
