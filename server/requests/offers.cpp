#include "rules/cost.h"
#include "rules/day_counter.h"
#include "server/requests/requests.h"

namespace server {
namespace {

using namespace day_counter;

void SpinFree(Call& call) {
  const int used = call.Today(kFreeSpins);
  if (used >= call.world.rules.Cost(cost::kFreeSpins)) throw Refusal("no more spins today");
  if (call.Today(kSpinsReady) < 1 && !call.player.OwnsManager(ManagerType::adType)) throw Refusal("no spin ready");
  call.SetToday(kFreeSpins, used + 1);
  call.SetToday(kSpinsReady, 0);
}

// Ten prizes; the last two are diamonds. The counters go first: the page reads them when it learns the prize.
void Wheel(Call& call) {
  constexpr int kSpin = 1, kPaidSpin = 2, kAdWatched = 3, kPrizes = 10, kFirstDiamonds = 9;
  const int what = call.request.Text(2).empty() ? kAdWatched : call.Number(2, kSpin, kAdWatched);
  if (what == kAdWatched) return call.SetToday(kSpinsReady, 1);
  if (what == kPaidSpin) {
    call.PayDiamonds(call.world.rules.Cost(cost::kPaidSpin));
    call.SendDiamonds();
  } else {
    SpinFree(call);
  }
  const int prize = std::uniform_int_distribution(1, kPrizes)(call.world.random);
  const Row row = call.world.tables["DailyRoulette"].Get(prize);
  call.Send(Id::Net_S_RotaryTable, prize);
  call.Reward(prize < kFirstDiamonds ? Money::kCash : Money::kDiamonds,
              row.Int(what == kPaidSpin ? "Charges_value" : "Free_value"));
}

// Each ad raises the income by a further step for a while. After the last step there are diamonds, and further ads keep
// it.
void Boost(Call& call) {
  constexpr int kWatched = 1, kGift = 2, kSteps = 6;
  int steps = call.Today(kBoostSteps);
  if (call.Number(1, kWatched, kGift) == kWatched) {
    steps = std::min(steps + 1, kSteps);
    call.SetToday(kBoostSteps, steps);
    call.SetToday(kBoostStart, static_cast<int>(call.now));
    return call.Send(Id::Net_S_SalesPromotion, steps, call.now);
  }
  if (steps < kSteps || call.Today(kBoostGift) > 0) throw Refusal("not achieved yet");
  call.SetToday(kBoostGift, 1);
  call.Send(Id::Net_S_SalesPromotion, steps, call.Today(kBoostStart));
  call.Reward(Money::kDiamonds, call.world.rules.Cost(cost::kPromotionGift));
}

// The first time of a day is rewarded.
void Share(Call& call) {
  const int shares = call.Today(kShares);
  call.SetToday(kShares, shares + 1);
  call.Reward(Money::kDiamonds, shares == 0 ? call.world.rules.Cost(cost::kFirstShare) : 0);
}

constexpr Answer kAnswers[] = {
    {Id::Net_C_RotaryTable, Wheel}, {Id::Net_C_SalesPromotion, Boost}, {Id::Net_share, Share}};

}  // namespace

const Feature kOffers{.answers = kAnswers};

}  // namespace server
