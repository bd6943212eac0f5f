/*
 * Shows how far today's promotion has come and sends its two requests, one after a film and one
 * for the gift. Steps, time and gift are worked out on demand from today's player data, and the
 * page's live texts and conditions go through those helpers. Both requests go out under the same
 * message, so while either is pending both buttons are off. An effect plays only when the answer
 * grants the request.
 */
#include <fmt/format.h>

#include <algorithm>

#include "frame/tables/row.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/main_screen/main_button.h"
#include "ui/offers.h"
#include "ui/page.h"
#include "ui/play_effect.h"

namespace {

constexpr int kSteps = 6;

int Reached() { return std::clamp(Player().Today->PromotionTimes, 0, kSteps); }
bool GiftWaits() { return Reached() == kSteps && !Player().Today->IsGetPromotionDiamond; }
int SecondsLeft() { return std::max(0, static_cast<int>(Player().Today->PromotionRemainTime)); }

std::string Clock(int seconds) {
  // Over an hour is cut to 60:00; 125 seconds read 02:05.
  return seconds >= 3600 ? "60:00" : fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

const MainButton kButton("SalesPromotionButton", {.page = "SalesPromotion", .news = GiftWaits});

}  // namespace

// Each film raises the income by a further step, and all of it lasts an hour from then on; after the last step further
// films begin the hour anew, and once there are diamonds. Steps and clock are those of the server; the page only shows
// them.
class SalesPromotion final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] { Close(); });
    LiveText("EarningsTimeText", [] { return Clock(SecondsLeft()); });
    // The divisor is at least 1, so a Duration of 0 can't divide by zero.
    LiveFill("EarningsTime", [whole = Row("ActivityPromo", "1").Float("Duration")] {
      return static_cast<float>(SecondsLeft()) / std::max(whole, 1.0f);
    });
    List("Steps", "PromotionStep", Rows("ActivityPromo"), [](const Widgets& step, const Row& row) {
      step.Text("Text", "+" + row.Text("value") + "%");
      // Ids are taken to count from 1: with 3 steps reached, rows 1 to 3 are lit.
      step.ShowWhile("On", [number = row.Int("id")] { return number <= Reached(); });
    });

    FilmButton(*this, "WatchBtn", AdEventId::Sales_Promotion, [this] { Ask("1", &SalesPromotion::StepUp); });
    EnableWhile("WatchBtn", [] { return !Asking(); });

    Text("gift", "+" + std::to_string(Cost(cost::kPromotionGift)));
    Click("Diamond", [this] { Ask("2", &SalesPromotion::TakeGift); });
    EnableWhile("Diamond", [] { return GiftWaits() && !Asking(); });
    ShowWhile("taken", [] { return Player().Today->IsGetPromotionDiamond; });
    ShowWhile("Waits", GiftWaits);
    ShowWhile("Diamond/ico", [] { return !GiftWaits(); });
  }

 private:
  static bool Asking() { return Awaiting(SocketMessage::Net_C_SalesPromotion); }
  void Ask(const char* what, void (SalesPromotion::*then)()) {
    Send({SocketMessage::Net_C_SalesPromotion, what}, this, [this, then](bool granted) {
      if (granted) (this->*then)();
    });
  }
  void StepUp() {
    const Ref<Object> steps = Named("Steps");
    // Steps count from 1 and children from 0, so step 3 is child 2; past the last step the effect
    // stays on child 5.
    if (Reached() > 0) PlayEffect("EFF_shengxing", steps->Child(Reached() - 1), 1);
  }
  void TakeGift() { FlyReward(Money::Diamonds, Named("Diamond")); }
};
ENGINE_COMPONENT(SalesPromotion);
