#pragma once

#include <array>
#include <functional>

#include "rules/roulette_table.h"
#include "ui/widgets.h"

// Four stacks of chips that picture the player's gold. One of them is chosen for the next bet.
class ChipView final : public Component {
 public:
  void OnCreate() override;
  void OnChoose(std::function<void()> call) { chosen_anew_ = std::move(call); }

  // Chips keep their sizes while bets are made; the chosen one stays the same where it can.
  void SizeFor(int64_t gold);
  void Picture(int64_t gold);
  int64_t Size() const { return sizes_[chosen_]; }  // of the chosen chip
  bool Covered() const { return gold_ >= Size(); }
  int Chosen() const { return chosen_; }  // 0 is the smallest
  Ref<Object> Stack() const { return stacks_[chosen_].Named("Content"); }

 private:
  void Choose(int stack);
  void ShowStack(int stack) const;

  std::array<Widgets, 4> stacks_;
  roulette::Chips sizes_ = roulette::ChipSizes(0);
  int64_t gold_ = -1;
  int chosen_ = 0;
  std::function<void()> chosen_anew_;
};
