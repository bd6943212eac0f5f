/*
 * Shows a prize wheel and plays out the result that the server sends. A button sends a request;
 * the answer comes back as Msg_RotaryTable with a prize number, and that message alone starts the
 * turn. One flag covers the whole turn and, together with the pending request, locks the buttons.
 * Spins and films left are worked out live from today's player data, so labels and buttons follow
 * it by themselves.
 */
#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/random.h"
#include "frame/game_configs.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/main_screen/main_button.h"
#include "ui/offers.h"
#include "ui/page.h"

namespace {

constexpr int kPrizes[] = {1, 2, 3, 4, 9, 5, 6, 7, 8, 10};  // clockwise, so that the diamonds lie apart
constexpr int kFirstDiamonds = 9;
constexpr float kSector = 360.0f / std::size(kPrizes);
constexpr float kTurns = 6;
constexpr float kSeconds = 4.5f;

int SpinsADay() { return Cost(cost::kFreeSpins); }
int SpinsLeft() { return std::max(0, SpinsADay() - Player().Today->FreeLotteryTimes); }
bool SpinReady() { return SpinsLeft() > 0 && (Player().Today->PayLotteryTimes > 0 || !WatchesFilms()); }
// A spin already earned needs no further film: with 5 a day, 2 used and PayLotteryTimes at 1,
// SpinsLeft() is 3 and 2 films remain.
int FilmsLeft() { return std::max(0, SpinsLeft() - (Player().Today->PayLotteryTimes > 0 ? 1 : 0)); }
Money MoneyOf(int prize) { return prize < kFirstDiamonds ? Money::Cash : Money::Diamonds; }

std::string Amount(float value) { return value < 10'000 ? Sum(value) : FormatNumber(value / 1000) + "k"; }

const MainButton kButton("LuckyWheelrButton", {.page = "RotaryTable", .news = SpinReady});

}  // namespace

// The wheel of prizes: a few spins a day, each for a film. Without ads there is a second one, for diamonds, which lies
// on top, unless the player is greeted with the free one. The server says what is won; the wheel stops there, and only
// then the prize arrives.
class RotaryTable final : public Page {
 public:
  void OnStart() override {
    Fill(!GameConfigs::ADVersion && GivenCount() == 0);
    Click("closeBtn", [this] { for_diamonds_ ? Fill(false) : Close(); });
    // Turn() uses slots_ again after its waits, so the wheel must not be refilled or closed before
    // it is done.
    EnableWhile("closeBtn", [this] { return !turns_; });

    FilmButton(*this, "watchBtn", AdEventId::RotaryTable_, [this] { Ask(kFilmSeen); });
    Click("Turn", [this] { Ask(kSpin); });
    PriceButton(*this, "buyButton", Money::Diamonds, Cost(cost::kPaidSpin), [this] { BuySpin(); });
    ShowWhile("watchBtn", [this] { return !for_diamonds_ && !SpinReady(); });
    ShowWhile("Turn", [this] { return !for_diamonds_ && SpinReady(); });
    ShowWhile("buyButton", [this] { return for_diamonds_; });
    EnableWhile("watchBtn", [this] { return !Busy() && SpinsLeft() > 0; });
    EnableWhile("Turn", [this] { return !Busy(); });
    EnableWhile("buyButton", [this] { return !Busy(); });
    LiveText("left", [this] {
      return for_diamonds_ ? "" : FillIn(UIText("residueWatchCount"), {std::to_string(FilmsLeft())});
    });
    On("Msg_RotaryTable", [this](const Values& args) { StartTask(Turn(ToInt(args.at(0).ToText()))); });
  }

 private:
  static constexpr const char *kSpin = "1", *kPaidSpin = "2", *kFilmSeen = "3";

  bool Busy() const { return turns_ || Awaiting(SocketMessage::Net_C_RotaryTable); }
  void Ask(const char* what) {
    if (!Busy()) Send({SocketMessage::Net_C_RotaryTable, "1", what}, this);
  }

  // Who is short of diamonds is shown where to get them.
  void BuySpin() {
    if (Player().m_diamondNum >= Cost(cost::kPaidSpin)) return Ask(kPaidSpin);
    Close();
    Open("Shop", {"Diamonds"});
  }

  void Fill(bool for_diamonds) {
    for_diamonds_ = for_diamonds;
    slots_.clear();
    List("Prizes", "WheelPrize", kPrizes, [this](const Widgets& slot, int prize) {
      // slots_.size() is the index of the slot being made, as each is added only at the end; the
      // first gets -18 degrees, the second -54.
      slot.Named("")->SetLocalEuler({0, 0, -Middle(slots_.size())});
      slot.Picture("ico", MoneyOf(prize) == Money::Cash ? "icon_cash" : "icon_diamond");
      slot.Text("value", Amount(Row("DailyRoulette", prize).Float(for_diamonds_ ? "Charges_value" : "Free_value")));
      slot.Show("Won", false);
      slots_.push_back(slot);
    });
  }
  static float Middle(size_t slot) { return (static_cast<float>(slot) + 0.5f) * kSector; }

  Task Turn(int prize) {
    const auto slot = static_cast<size_t>(std::ranges::find(kPrizes, prize) - std::begin(kPrizes));
    // A prize that is not on the wheel leaves slot at the end of kPrizes; nothing is turned or
    // held for it.
    if (turns_ || slot == std::size(kPrizes)) co_return;
    turns_ = true;
    for (const Widgets& one : slots_) one.Show("Won", false);
    // 5.5 seconds, longer than the turn and the pause after it, which take 5 together.
    HoldReward(MoneyOf(prize), kSeconds + 1);
    const Ref<Object> disc = Named("Prizes");
    // At most 14.4 degrees off the middle, while the sector's edge is 18 away, so the stop stays
    // within the prize.
    const float aside = engine::Random::Float(-0.4f, 0.4f) * kSector;
    // The angle that brings the slot's middle to 0, but for aside, plus six whole turns. Adding
    // 720 keeps the dividend positive, as fmod would keep a minus sign. With the disc at 0, prize
    // 9 in slot 4 and no aside: 0 - 162 + 720 = 558, which leaves 198, and 2160 more make 2358.
    const float way = std::fmod(disc->LocalEuler().z - Middle(slot) - aside + 720, 360.0f) + 360 * kTurns;
    engine::Tween::Turn(disc, {0, 0, -way}, kSeconds);
    co_await Seconds(kSeconds);
    slots_[slot].Show("Won");
    AudioMannager::Instance().PlaySound("ui_win_resource");
    FlyReward(MoneyOf(prize), slots_[slot].Named("ico"));
    co_await Seconds(0.5f);
    turns_ = false;
  }

  bool for_diamonds_ = false;
  bool turns_ = false;
  std::vector<Widgets> slots_;
};
ENGINE_COMPONENT(RotaryTable);
