#pragma once

#include <optional>

#include "minigames/roulette/chip_view.h"
#include "minigames/roulette/roulette_board.h"
#include "minigames/roulette/roulette_wheel.h"
#include "minigames/roulette/scripted_round.h"
#include "minigames/roulette/table_gold.h"
#include "ui/page.h"

// The table that all players of the server share. The server runs the rounds and keeps the gold; the page shows both,
// sends the player's bets, and plays the spin of each result.
class RouletteController final : public Page {
 public:
  static Ref<RouletteController> Instance;  // the open one

  bool IsInTutorial = false;  // plays the round by script; set by the opener

  // What the server tells; texts are JSON.
  void SetRouletteInfo(const std::string& data);
  void RoulettePlayerBets(const std::string& data);  // the player's own
  void FLyChip(int key, int64_t total);              // of all players
  void RouletteFinish(const std::string& results, const std::string& ranking);

  bool NumberIsOut() const;  // the last one may be seen; before that the wheel still turns for somebody

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void ShowFigures();
  std::string Hint() const;
  void Enter();
  void CloseRoulette();
  void Bet(int key);
  void TakeBack();
  void BetsReturned();
  void ShowRound();
  void ShowNumbers() const;
  void ShowStake() const;
  void Tick() const;
  int Gold() const;  // that may be shown: it would tell the result before the ball lies still
  float Left() const { return static_cast<float>(std::max(0.0, ends_ - Time::Now())); }
  void Fly(int chip, Ref<Object> from, Ref<Object> to, std::function<void()> then) const;

  // roulette_spin.cpp
  void FitWindow();
  void PutWheel(bool spinning) const;
  Task TurnAnim();
  Task Settle();
  Task ShowWinners();
  void ShowNumber(int number) const;
  void BetAgain();

  Ref<RouletteBoard> board_;
  Ref<ChipView> chips_;
  Ref<RouletteWheel> wheel_;
  ScriptedRound script_;

  RouletteInfo info_;
  double ends_ = 0;  // of the round, by Time::Now()
  int second_ = 0;   // the last one shown
  bool betting_ = true;
  bool wide_ = false;          // the window
  BetsByKey own_, others_;     // gold on the table
  std::vector<Bets> results_;  // what each winning key brings the player
  std::string ranking_;        // of the round's winners
  std::optional<int> held_;    // the gold before the result came
};
