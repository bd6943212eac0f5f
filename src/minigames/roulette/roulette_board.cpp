/*
 * Draws the betting fields, found by their keys, with the gold on them, the wins and a glow.
 * OnCreate has to run first: it looks up the fields that stand in the layout and makes those of
 * the 36 numbers. ShowAll and ShowMine share ShowGold, while Light, Flash and Blink start from
 * Glow, which leaves the field fully lit for them to animate.
 */
#include "minigames/roulette/roulette_board.h"

#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/tables/formula_helper.h"
#include "ui/page.h"

ENGINE_COMPONENT(RouletteBoard);

namespace {

// By key; the 36 numbers follow.
constexpr const char* kFields[] = {"",     "Red",  "Black", "Even", "Odd", "118", "1936", "112",
                                   "1324", "2536", "134",   "235",  "336", "0",   "00"};
constexpr float kGlowSeconds = 0.4f;

}  // namespace

const char* NumberPlate(int number) {
  const auto colour = roulette::ColourOf(number);
  if (colour == roulette::Colour::Green) return "num_green";
  return colour == roulette::Colour::Red ? "num_red" : "num_black";
}

void RouletteBoard::OnCreate() {
  const Widgets board(object());
  for (int key = 1; key <= roulette::kDoubleZeroKey; ++key) fields_[key] = Widgets(board.Named(kFields[key]));
  const Ref<Object> numbers = board.Named("BetsView/Viewport/Content");
  // The zeros are not made here, since their fields stand in the layout and are named in kFields.
  for (int number = 1; number <= 36; ++number) {
    const bool red = roulette::ColourOf(number) == roulette::Colour::Red;
    const Ref<Object> field = Page::Put(red ? "rouletteRedNumber" : "rouletteBlackNumber", numbers);
    field->SetName("Bets (" + std::to_string(number) + ")");
    const Widgets& made = fields_[roulette::KeyOf(number)] = Widgets(field);
    made.Text("Text", std::to_string(number));
  }
  Clean();
}

void RouletteBoard::OnBet(const std::function<void(int)>& bet) {
  for (int key = 1; key <= roulette::kLastKey; ++key) fields_[key].Click("", [bet, key] { bet(key); });
}

Ref<Object> RouletteBoard::Place(int key) const { return Has(key) ? fields_[key].Named("AllBets") : nullptr; }

void RouletteBoard::Clean() {
  for (int key = 1; key <= roulette::kLastKey; ++key)
    for (const char* part : {"AllBets", "MyBets", "Select", "AddAmount"}) fields_[key].Show(part, false);
}

void RouletteBoard::ShowGold(int key, const char* chip, int64_t gold) const {
  if (!Has(key)) return;
  const Widgets& field = fields_[key];
  field.Show(chip, gold > 0);
  field.Text(chip, FormulaHelper::ToUnitString(gold));
  const size_t digits = std::to_string(gold).size();
  // The picture follows the number of digits and stops at the fourth: 7 gives chip1, 250 gives
  // chip3 and 12000 gives chip4.
  field.Picture(chip, "chip" + std::to_string(std::min<size_t>(digits, 4)));
}

void RouletteBoard::ShowAll(int key, int64_t gold) const { ShowGold(key, "AllBets", gold); }
void RouletteBoard::ShowMine(int key, int64_t gold) const { ShowGold(key, "MyBets", gold); }

void RouletteBoard::ShowWin(int key, int64_t gold) const {
  if (!Has(key)) return;
  fields_[key].Show("AddAmount");
  fields_[key].Text("AddAmount", "+" + FormulaHelper::ToUnitString(gold));
  engine::Tween::PunchScale(fields_[key].Named("AddAmount"), Vec3(0.4f), 0.5f, 4);
}

Ref<engine::FadeGroup> RouletteBoard::Glow(int key) const {
  if (!Has(key)) return nullptr;
  fields_[key].Show("Select");
  const auto glow = fields_[key].Named("Select")->GetOrAdd<engine::FadeGroup>();
  // A fade still running from an earlier Flash or Blink would go on changing the alpha that is set
  // below.
  engine::KillTweens(glow);
  glow->SetAlpha(1);
  return glow;
}

void RouletteBoard::Light(int key) const { Glow(key); }

void RouletteBoard::Flash(int key) const {
  // The part stays shown but faded out; the next Glow brings its alpha back to 1.
  if (const auto glow = Glow(key)) engine::Tween::Fade(glow, 0, kGlowSeconds).Ease(engine::Ease::Linear);
}

void RouletteBoard::Blink(int key) const {
  constexpr int kHalves = 9;  // up, and four times down and up again
  const auto glow = Glow(key);
  if (!glow) return;
  // The first half has to rise from 0. As each half runs against the one before, an odd number of
  // them ends at 1 and an even one would end dark. Nine halves take 3.6 seconds.
  glow->SetAlpha(0);
  engine::Tween::Fade(glow, 1, kGlowSeconds).Ease(engine::Ease::Linear).Loops(kHalves, engine::Loop::YoYo);
}
