/*
 * Fills a page of three tabs and keeps the option marks in step with the taps. The gift and payout
 * lists get running numbers in place of data, and their buttons change only what is shown. The
 * packs come from ListDiamondPacks and ListGoldPacks. Small conditions given to ShowWhile and
 * LiveText keep marks and amounts current.
 */
#include <algorithm>
#include <array>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/tables/number_format.h"
#include "store/pack_tiles.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"

namespace {

constexpr int kGifts = 9, kPayouts = 6;
constexpr float kStill = 2;  // pixels that the gifts may move below their description

// Numbers<3>() gives {0, 1, 2}, one index for each row that List makes.
template <size_t count>
constexpr std::array<int, count> Numbers() {
  std::array<int, count> numbers{};
  for (size_t i = 0; i < count; ++i) numbers[i] = static_cast<int>(i);
  return numbers;
}

}  // namespace

// Gifts and payouts for gold, which can only be looked at, and the packs of diamonds and gold.
class ExchangeAndWithdrawalInterface final : public Page {
 public:
  void OnStart() override {
    LiveText("golodValText", [] { return FormatNumber("0,0", ShownMoney(Money::Gold)); });
    LiveText("diamonValText", [] { return FormatNumber("0,0", ShownMoney(Money::Diamonds)); });
    Tabs({"ExchangeItem", "WithdrawalItem", "DiamondBuyingItem"}, {"Gifts", "Payouts", "Packs"}, 2, [this](int tab) {
      // The first two tabs deal in gold and show that balance; the third shows the diamonds.
      Show("Gold", tab != 2);
      Show("Diamonds", tab == 2);
      Show("GiftsDescribeBg", false);
    });
    FillGifts();
    FillPayouts();
    ListDiamondPacks(*this, "DiamondPacks");
    ListGoldPacks(*this, "GoldPacks");
    // Marks the third option for the start; after that the click handlers below do it.
    Choose(2);
    for (int i = 0; i < 3; ++i) Click("Option" + std::to_string(i), [this, i] { Choose(i); });
    const auto packs = Named("Packs")->GetInChildren<engine::ScrollView>(true);
    ShowWhile("jiantouRt", [packs] { return packs->NormalizedPosition().y > 0; });
    // Swings without end between its starting height and 6 below it, for example 100 and 94.
    engine::Tween::MoveLocalY(Named("Arrow"), Named("Arrow")->LocalPosition().y - 6, 0.3f)
        .Loops(-1, engine::Loop::YoYo);
    Click("withdrawalButton", [] {});
    Click("HelpIco", [this] {
      Show("GiftsDescribeBg", false);
      Open("withdrawalRulesHint");
    });
    Click("closeBtn", [this] { Close(); });
  }

 private:
  void FillGifts() {
    // Both answers do the same: they close the question.
    for (const char* answer : {"yesExchangeButton", "noExchangeButton"})
      Click(answer, [this] { Show("ExchangePage", false); });
    List("GiftRows", "exchangeItem", Numbers<kGifts>(), [this](const Widgets& row, int) {
      row.Click("exchangeButton", [this] {
        Show("GiftsDescribeBg", false);
        Show("ExchangePage");
      });
      row.Click("", [this, row] { Describe(row.Named("")); });
    });
  }

  // Shows the description beside the gift until the list is scrolled.
  void Describe(Ref<Object> gift) {
    const Ref<Object> list = Named("GiftRows");
    Named("GiftsDescribeBg")->SetPosition(gift->Position());
    // shown works as a latch. From a start at 100 the description stays at 101.5 and goes at 103,
    // and it does not come back when the list returns to 100. Another tap on a gift starts afresh
    // from the position at that moment.
    ShowWhile("GiftsDescribeBg", [list, from = list->LocalPosition().y, shown = true]() mutable {
      return shown = shown && std::abs(list->LocalPosition().y - from) <= kStill;
    });
  }

  void FillPayouts() {
    List("PayoutRows", "withdrawalItem", Numbers<kPayouts>(), [this](const Widgets& row, int index) {
      // The condition reads payout_ anew, so choosing one row takes the mark off the former one.
      // At the start it is the row with index 0.
      row.ShowWhile("SelectIco", [this, index] { return payout_ == index; });
      row.Click("", [this, index] { payout_ = index; });
    });
  }

  void Choose(int option) {
    for (int i = 0; i < 3; ++i) {
      const Widgets button(Named("Option" + std::to_string(i)));
      button.Show("On", i == option);
      button.Show("Off", i != option);
    }
    const Ref<Object> mark = Named("sceleIco"), chosen = Named("Option" + std::to_string(option));
    // Only x is taken over, the mark keeps its own height. These are local positions, so the mark
    // and the options need parents with the same horizontal origin.
    mark->SetLocalPosition({chosen->LocalPosition().x, mark->LocalPosition().y, 0});
  }

  int payout_ = 0;
};
ENGINE_COMPONENT(ExchangeAndWithdrawalInterface);
