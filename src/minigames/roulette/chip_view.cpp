/*
 * Draws four stacks of chips from an amount of gold and keeps one stack chosen. SizeFor picks new
 * chip sizes and then has Picture redraw; Picture alone keeps the sizes, and moves the choice down
 * when the gold no longer covers it. A click goes through Choose and then to the callback, which
 * these automatic changes do not reach.
 */
#include "minigames/roulette/chip_view.h"

#include <algorithm>

#include "engine/ui.h"
#include "frame/tables/formula_helper.h"

ENGINE_COMPONENT(ChipView);

namespace {
constexpr float kThickness = 15;    // of a chip, in units
constexpr int64_t kMostShown = 12;  // in one stack
}  // namespace

void ChipView::OnCreate() {
  for (int stack = 0; stack < 4; ++stack) {
    stacks_[stack] = Widgets(object()->Find("ChipView" + std::to_string(stack + 1)));
    stacks_[stack].Click("", [this, stack] {
      Choose(stack);
      if (chosen_anew_) chosen_anew_();
    });
  }
}

void ChipView::SizeFor(int64_t gold) {
  const int64_t chosen = Size();
  sizes_ = roulette::ChipSizes(gold);
  const auto same = std::ranges::find(sizes_, chosen);
  if (same != sizes_.end()) chosen_ = static_cast<int>(same - sizes_.begin());
  // Differs from every amount of zero or more, so Picture redraws with the new sizes even when the
  // gold is the same.
  gold_ = -1;
  Picture(gold);
}

void ChipView::Picture(int64_t gold) {
  if (std::exchange(gold_, gold) == gold) return;
  for (int stack = 0; stack < 4; ++stack) ShowStack(stack);
  // Only steps down: were the sizes 10, 50, 100 and 500, gold of 60 would move a choice of 100 to
  // 50. The smallest stays chosen even when nothing covers it.
  int affordable = chosen_;
  while (affordable > 0 && gold < sizes_[affordable]) --affordable;
  Choose(affordable);
}

void ChipView::Choose(int stack) {
  chosen_ = stack;
  for (int other = 0; other < 4; ++other) stacks_[other].Show("Chosen", other == stack);
}

// A size of which there is no chip is still there to be chosen: pale when larger chips cover it, else grey.
void ChipView::ShowStack(int stack) const {
  const Widgets& view = stacks_[stack];
  const int64_t size = sizes_[stack], count = roulette::ChipCounts(sizes_, gold_)[stack];
  view.Text("ChipAmount", std::to_string(size));
  std::vector<int> places;
  for (int place = 0; place < std::clamp<int64_t>(count, 1, kMostShown); ++place) places.push_back(place);
  view.List("Content", "rouletteStack" + std::to_string(stack + 1), places, [&](const Widgets& chip, int place) {
    chip.Named("")->Get<engine::Rect>()->SetAnchoredPosition({0, kThickness * static_cast<float>(place)});
    chip.Text("Text", FormulaHelper::ToUnitString(size));
    chip.Enable("", gold_ >= size);
    chip.Named("")->GetOrAdd<engine::FadeGroup>()->SetAlpha(count > 0 ? 1 : gold_ < size ? 0.4f : 0.7f);
  });
}
