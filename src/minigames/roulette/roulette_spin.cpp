/*
 * Plays the result of a round as tasks of the controller. TurnAnim brings the wheel in, throws the
 * ball, shows the number and the winning fields, waits for Settle and ShowWinners, and ends in
 * BetAgain or in a message to the tutorial. The parts of the page have one place for betting and
 * one for spinning: Arrange glides between them, while FitWindow, run on every frame, jumps when
 * the window crosses the wide limit.
 */
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "minigames/roulette/roulette_controller.h"
#include "minigames/roulette/table_sound.h"
#include "net/json_text.h"

using engine::Tween;

namespace {

constexpr float kMoveSeconds = 0.5f;

struct Part {
  const char* name;
  Vec2 while_betting, while_spinning;
};
constexpr Part kWheel[] = {{"TurnTableBG", {-650, 1019}, {0, 0}}, {"Players", {-214, 667}, {-427, 863}}};
constexpr Part kWideWheel[] = {{"TurnTableBG", {-1090, 150}, {-525, 0}}, {"Players", {-214, 667}, {-427, 863}}};
constexpr Part kTable[] = {
    {"ResultView", {82.5f, 757}, {82.5f, 1150}}, {"ChipView", {0, -30}, {0, -600}}, {"ButtonView", {0, 0}, {1600, 0}}};

// Units. From this width on the whole wheel has room beside the board, which makes way for it.
constexpr float kWide = 3000, kAside = 525;

template <size_t N>
void Arrange(const Widgets& page, const Part (&parts)[N], bool spinning) {
  for (const Part& part : parts)
    Tween::MoveAnchored(page.Named(part.name), spinning ? part.while_spinning : part.while_betting, kMoveSeconds);
}

void Fade(const Widgets& page, const char* name, float alpha, float seconds) {
  Tween::Fade(page.Named(name)->GetOrAdd<engine::FadeGroup>(), alpha, seconds);
}

// The number itself has a key of its own, beside those of its colour and rows.
int NumberOf(const std::vector<Bets>& results, int otherwise) {
  for (int number = 0; number <= roulette::kDoubleZero; ++number)
    if (std::ranges::count(results, roulette::KeyOf(number), &Bets::ID) > 0) return number;
  return otherwise;
}

}  // namespace

void RouletteController::PutWheel(bool spinning) const { Arrange(*this, wide_ ? kWideWheel : kWheel, spinning); }

void RouletteController::FitWindow() {
  const bool wide = Get<engine::Rect>()->Size().x >= kWide;
  // wide_ is false at first, so a window that starts narrow keeps the places of the layout.
  if (std::exchange(wide_, wide) == wide) return;
  for (const char* part : {"MiddleInterface", "DownInterface", "FLyChipParent", "Turning", "UpInterface"})
    Named(part)->Get<engine::Rect>()->SetAnchoredPosition({wide ? kAside : 0, 0});
  for (const auto& part : wide ? kWideWheel : kWheel)  // at once: time may stand still
    Named(part.name)->Get<engine::Rect>()->SetAnchoredPosition(betting_ ? part.while_betting : part.while_spinning);
}

Task RouletteController::TurnAnim() {
  for (const char* page : {"rouletteRank", "rouletteRecord"}) Page::Close(page);
  PutWheel(true);
  Arrange(*this, kTable, true);
  Show("ReBetsButton", false);
  Fade(*this, "CountDown", 0, 0.1f);
  Fade(*this, "Mask", 1, 0.8f);
  co_await Seconds(0.8f);

  // Settled once, before the long wait: a reply may change info_ during the spin, and the number
  // shown must be the one thrown.
  const int number = NumberOf(results_, info_.LastWinNum);  // the next round has come meanwhile, and tells the last one
  PlayTableSound("roulette");
  wheel_->Throw(number);
  // The throw itself is not awaited, so this wait has to fit the length of the wheel's motion.
  co_await Seconds(12);
  ShowNumber(number);
  co_await Seconds(1.5f);
  PutWheel(false);
  Fade(*this, "Mask", 0, 0.4f);
  // Lets the wheel glide off the board before the fields blink.
  co_await Seconds(kMoveSeconds);

  for (const Bets& result : results_) board_->Blink(result.ID);
  // Shorter than the 3.6 seconds of a Blink, so the wins appear while the fields still blink.
  co_await Seconds(1.5f);
  for (const Bets& result : results_)
    if (result.Amount > 0) board_->ShowWin(result.ID, result.Amount);
  co_await Seconds(1.5f);
  co_await Settle();
  co_await ShowWinners();
  if (IsInTutorial) {
    Fire("Msg_TutorialRouletteFinish");
    // BetAgain is not reached here: betting_ stays false, and Bet takes no more clicks.
    co_return;
  }
  co_await Seconds(1);
  BetAgain();
}

void RouletteController::ShowNumber(int number) const {
  Picture("WinNum", NumberPlate(number));
  Text("NumText", roulette::NumberText(number));
  Show("WinNum");
  Tween::PunchScale(Named("WinNum"), Vec3(0.25f), 0.6f, 5);
}

Task RouletteController::Settle() {
  const int64_t stake = SumOf(own_);
  int64_t win = 0;
  for (const Bets& result : results_) win += result.Amount;
  if (stake > 0 && win >= stake) {
    for (const auto& [key, gold] : own_) {
      board_->ShowMine(key, 0);
      // Takes the look from the digits, as the board does: 250 has three, so chip 2 flies as
      // rouletteChip3.
      Fly(static_cast<int>(std::to_string(gold).size()) - 1, board_->Place(key), Named("MyAccountText/ico"), [] {});
    }
    co_await Seconds(kMoveSeconds);
  }
  // Comes before the check of the stake, so that a round without a bet also lets go of the held
  // gold.
  held_.reset();
  script_ = {};  // costs nothing
  if (stake < 1) co_return;
  Show("SettlementUI");
  Show("WinBG", win >= stake);
  Show("LoseBG", win < stake);
  // A win shows all that came back, a loss only the difference: on a stake of 20, 50 shows as 50
  // and 5 as -15.
  Text("ChangeAmount", std::to_string(win >= stake ? win : win - stake));
  PlayTableSound("clock_dida_sound");
  Tween::PunchScale(Named("SettlementUI"), Vec3(0.1f), 0.4f, 4);
  co_await Seconds(1.5f);
  Show("SettlementUI", false);
}

Task RouletteController::ShowWinners() {
  const bool nobody = JsonText::Parse(ranking_).empty();
  if (nobody)
    Show("TipsUI");
  else
    Page::Open("rouletteRank", {ranking_});
  co_await Seconds(IsInTutorial ? 1.5f : 5);
  Show("TipsUI", false);
  Page::Close("rouletteRank");
  // The page need not be gone as soon as Close returns, and the next round should not begin
  // beneath it.
  co_await Until([] { return !Page::IsOpen("rouletteRank"); });
}

void RouletteController::BetAgain() {
  // Has to be set before ShowRound below, since FLyChip draws nothing while it is false.
  betting_ = true;
  chips_->SizeFor(Gold());
  own_.clear();
  // With the old amounts forgotten, ShowRound sends a chip to each field on which others have
  // already bet in the new round.
  others_.clear();
  Named("FLyChipParent")->DestroyChildren();
  board_->Clean();
  Show("WinNum", false);
  Show("ReBetsButton");
  PutWheel(false);
  Arrange(*this, kTable, false);
  Fade(*this, "CountDown", 1, 0.4f);
  ShowStake();
  ShowRound();
}
