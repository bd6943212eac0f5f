#pragma once

#include "engine/names.h"

class RouletteController;

// The first round of a new player, which a lesson guides. It takes the server's place: three bets of ten lie where the
// script wants them, whatever was tapped, and 12 wins.
class ScriptedRound {
 public:
  static void Begin(RouletteController& table);
  void Bet(RouletteController& table);
  int Spent() const { return bets_ * 10; }

 private:
  static void End(RouletteController& table);

  int bets_ = 0;
  TaskId end_;
};
