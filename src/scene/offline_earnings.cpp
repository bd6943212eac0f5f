/*
 * Fills the window shown after an absence with the time away, income, wages, balance and departed
 * staff, all read from one MapData. Multiplying runs two ways: the film button claims at once and
 * marks the balance as doubled when the claim is granted, while the diamond button only marks it
 * as tripled and leaves the claim to Collect(). Both claims go through Claim(), and Leave() closes
 * the window before the greeting starts.
 */
#include <fmt/format.h>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/manager_type.h"
#include "rules/protocol.h"
#include "scene/departed_staff.h"
#include "scene/welcome.h"
#include "ui/main_screen/money.h"
#include "ui/offers.h"
#include "ui/page.h"
#include "ui/page_frame.h"

namespace {

constexpr int kForDiamonds = 3;      // times the balance
constexpr float kForDeparted = 270;  // units of the window
constexpr float kEmptyRow = 100;
constexpr float kSway = 0.3f;  // seconds from one side to the other

// Hours are not wrapped into days: 90000 seconds give 25:00:00.
std::string Duration(int seconds) {
  return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

std::string Amount(float amount) { return FormatNumber(amount < 10 ? "0.0" : "0,0.0", amount); }

std::string Bonus(float amount) { return fmt::format("<color=#2c9c3f><size=44>  +{}</size></color>", Amount(amount)); }

}  // namespace

// Welcomes the player back: what the resort earned and paid meanwhile, and who left. The balance is in the cash
// already; a film doubles it, diamonds triple it.
class OfflineEarnings final : public Page {
 public:
  void OnStart() override {
    ShowReport();
    Put("hiringManagersItem", Named("bottomDataBg"), {ManagerType::offlineType});
    On("Msg_BackFromAway", [this](const Values&) {  // the connection was lost meanwhile
      // The report is read anew, so a multiple chosen for the earlier figures no longer applies.
      times_ = 1;
      ShowReport();
    });
    engine::Tween::MoveAnchored(Named("Ribbon"), Named("Ribbon")->Get<engine::Rect>()->AnchoredPosition() - Vec2(6, 0),
                                kSway)
        .Loops(-1, engine::Loop::YoYo);

    FilmButton(*this, "doubleButton", AdEventId::Reward_offline, [this] {
      Claim(2, [this](bool granted) {
        if (granted) Take(2);
      });
    });
    // The callback only changes what is shown; the request goes out when the player collects.
    PriceButton(*this, "tripleButton", Money::Diamonds, Row("Scene", map_->MapId).Int("zuan_num"),
                [this] { Take(kForDiamonds); });
    // With a balance of zero or less there is nothing to multiply.
    if (Balance() <= 0)
      for (const char* button : {"doubleButton", "tripleButton"}) EnableWhile(button, [] { return false; });
    Click("enterButton", [this] { Collect(); });
    Click("closeBtn", [this] {
      if (times_ == kForDiamonds) return Leave();  // who closes the window buys nothing
      Collect();
    });
  }

 private:
  void ShowReport() {
    // 1 hour, 2 minutes and 3 seconds become 3723 seconds, comparable with the paid seconds below.
    const int away = (map_->OfflineTimeHour * 60 + map_->OfflineTimeMinute) * 60 + map_->OfflineTimeSecond;
    const int paid = map_->OfflinePaidSeconds;
    Text("offlineTimeText", UIText("AwayTime") + " " + Duration(away) +
                                (paid < away ? " " + FillIn(UIText("AwayPaid"), {Duration(paid)}) : ""));
    // The balance is what remains after wages, so they are added back: a balance of 80 with wages
    // of 20 shows an income of 100.
    Text("earningsValText", UIText("AwayIncome") + " " + Amount(map_->OfflinePay + Balance()));
    Text("expenditureValText", UIText("AwayWages") + " " + Amount(map_->OfflinePay));
    ShowBalance();
    const int free_rows = ListDeparted(*this, map_->OfflineUnemployDatas);
    const bool all_here = map_->OfflineUnemployDatas.empty();
    Show("hintText", all_here);
    Show("hintText1", !all_here);
    // The frame shrinks by the unused part of the list: two free rows take off 200 units.
    Get<PageFrame>()->Shorten(all_here ? kForDeparted : kEmptyRow * static_cast<float>(free_rows));
  }

  float Balance() const { return map_->OfflineCashNum; }

  void ShowBalance() {
    // The bonus is only what comes on top: a balance of 50 taken three times shows a bonus of 100.
    Text("balancevalText", Amount(Balance()) + (times_ > 1 ? Bonus(Balance() * (times_ - 1)) : ""));
    Show("multiples", times_ == 1);
    Show("getMultipleData", times_ > 1);
    Text("sumText", "×" + std::to_string(times_));
  }

  void Take(int times) {
    times_ = times;
    ShowBalance();
  }

  // What a film brings is paid already.
  void Collect() {
    // While a claim is unanswered the press does nothing, so the window stays for the result.
    if (Awaiting(SocketMessage::Net_offlineIncome)) return;
    // The exchange runs only for a tripled balance: the first press passes and sends the claim, a
    // later one leaves.
    if (times_ != kForDiamonds || std::exchange(asked_, true)) return Leave();  // a missing answer keeps nobody here
    Claim(kForDiamonds, [this](bool) { Leave(); });
  }

  // `then` also runs on a refusal, so each caller decides what that means. The second request goes
  // out without waiting for the answer to the first.
  void Claim(int times, std::function<void(bool granted)> then) {
    Send({SocketMessage::Net_offlineIncome, std::to_string(times)}, this, [this, then](bool granted) {
      if (granted) FlyReward(Money::Cash, Named("balancevalText"));
      then(granted);
    });
    Send({SocketMessage::Net_RandomEvent, times == kForDiamonds ? "1" : "0",
          std::to_string(static_cast<int>(AdEventId::Reward_offline))});
  }

  void Leave() {
    Close();
    Greet();
  }

  // Held from the start, so every figure comes from the same map even if the current one changes.
  std::shared_ptr<MapData> map_ = Player().GetCurMapData();
  int times_ = 1;  // the balance
  bool asked_ = false;
};
ENGINE_COMPONENT(OfflineEarnings);
