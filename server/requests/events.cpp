#include <algorithm>
#include <array>
#include <cmath>

#include "rules/building_cost.h"
#include "rules/cost.h"
#include "rules/day_counter.h"
#include "rules/player_value.h"
#include "server/requests/requests.h"

namespace server {
namespace {

using namespace day_counter;
using player_value::kHornBoost, player_value::kHornUsed;

// Whatever is offered is asked about first and claimed then.
constexpr int kAsk = 0, kClaim = 1;

constexpr double kSponsorShare = 1.0 / 8;  // of what the map earns in a game day
constexpr double kLeastSponsored = 200;

// Sponsors come by the clock, and some may wait at the same time: `until` is how far in time those paid so far reach.
void Sponsor(Call& call) {
  constexpr int kMostWaiting = 5;
  Json& memory = call.player.memory["sponsor"];
  if (memory.is_null()) memory = {{"until", 0}, {"amount", 0}};
  const Seconds pause = call.world.tables["Scene"].Get(call.OnMap().id).Int("sponsors_time") / 2;
  const Seconds next = std::max(memory["until"].get<Seconds>(), call.now - kMostWaiting * pause) + pause;
  if (call.Number(1, kAsk, kClaim) == kAsk) {
    const double share = call.world.rules.IncomePerDay(call.player, call.OnMap(), call.now) * kSponsorShare;
    memory["map"] = call.OnMap().id;
    memory["amount"] = next > call.now ? 0 : static_cast<int>(std::clamp(share, kLeastSponsored, 1e9));
    return call.Send(Id::Net_updateSponsorReward, memory["amount"]);
  }
  const int amount = memory["amount"];
  if (amount <= 0 || memory.value("map", "") != call.OnMap().id) throw Refusal("no sponsor waits");
  memory = {{"until", next}, {"amount", 0}};
  call.Reward(Money::kCash, amount);
}

void VipGuest(Call& call) {
  const Rules& rules = call.world.rules;
  const int visits = call.Today(kVipVisits);
  const int diamonds = rules.Cost(cost::kFirstVip) + visits * rules.Cost(cost::kFurtherVip);
  if (call.Number(1, kAsk, kClaim) == kAsk) return call.Send(Id::Net_updateWunvReward, visits + 1, diamonds, 0);
  if (visits >= rules.Cost(cost::kVipVisits)) throw Refusal("no more vip today");
  call.SetToday(kVipVisits, visits + 1);
  call.Reward(Money::kDiamonds, diamonds);
}

// Pays what is missing for one more level of a facility: as much as when it was offered, whatever has been earned
// during the film.
void PriceGap(Call& call) {
  const bool ask = call.Number(1, kAsk, kClaim) == kAsk;
  const Region& region = call.BuiltRegion(3);
  const int facility = call.Number(4, 1, kMostId);
  const Row next = call.world.rules.NextLevel(region, facility);
  if (!next || CostsDiamonds(next)) throw Refusal("no price in cash");
  const std::string count = std::to_string(kPriceGaps + ToInt(call.OnMap().id));
  const int used = call.Today(count);
  Json& offer = call.player.memory["gap"];
  if (offer.is_null()) offer = Json::object();
  if (ask) {
    const double price = call.world.rules.UpgradePrice(call.player, call.OnMap(), region, next);
    const double missing = std::max(0.0, std::ceil(price - call.OnMap().cash));
    offer = {{"facility", facility}, {"amount", missing}};
    return call.Send(Id::Net__updateMakeUpDifference, used, missing);
  }
  if (used >= call.world.tables["Scene"].Get(call.OnMap().id).Int("Pr_diff_limit")) throw Refusal("no more help today");
  const double missing = offer.value("facility", 0) == facility ? offer.value("amount", 0.0) : 0;
  if (missing <= 0) throw Refusal("nothing is missing");
  offer = Json::object();
  call.SetToday(count, used + 1);
  call.EarnCash(missing);
  call.SendMapValues();
}

// The price of an event that the player doesn't want to see an ad for. Everything else here is only reported.
void RandomEvent(Call& call) {
  constexpr int kSponsor = 0, kClearance = 3;
  const int event = call.Number(2, 0, 100);
  if (call.Number(1, kAsk, kClaim) == kAsk || event < kSponsor || event > kClearance) return;
  const int price = call.world.rules.Cost(cost::kEventForDiamonds + event);
  const bool waits = event != kSponsor || call.player.memory.value("sponsor", Json::object()).value("amount", 0) > 0;
  const bool paid = waits && call.player.diamonds >= price;
  if (paid) call.PayDiamonds(price);
  call.SendDiamonds();
  if (paid) call.Send(Id::Net_randomEventDone, event);
}

// A card character carries one diamond a day.
void FreeDiamond(Call& call) {
  if (call.Today(kFreeDiamonds) > 0) throw Refusal("taken today");
  call.SetToday(kFreeDiamonds, 1);
  call.Reward(Money::kDiamonds, std::max(1, call.world.rules.Cost(cost::kCardDiamonds)));
}

// The horn calls guests until its meter is empty; the meter refills with time, or at once for diamonds.
int Value(const Call& call, const char* key) { return ToInt(call.player.values.value(key, "0")); }
void SetValue(Call& call, const char* key, Seconds value) { call.player.values[key] = std::to_string(value); }

void CallGuest(Call& call) {
  const int used = Value(call, kHornUsed) + 1;
  if (used > call.world.rules.Cost(cost::kHornGuests)) throw Refusal("horn is empty");
  SetValue(call, kHornUsed, used);
  call.Send(Id::Net_HornInfo, used);
}

void RefillHorn(Call& call) {
  const Rules& rules = call.world.rules;
  const int today = call.Today(kHorns);
  if (today >= rules.Cost(cost::kHornOffers)) throw Refusal("no more horns today");
  call.PayDiamonds(rules.Cost(cost::kHorn) + rules.Cost(cost::kFurtherHorn) * today);
  SetValue(call, kHornUsed, 0);
  SetValue(call, kHornBoost, call.now);
  call.SendDiamonds();
  call.SetToday(kHorns, today + 1);
  call.Send(Id::Net_HornInfo, call.now);
}

// One unit has refilled, says the client, but no sooner than the table allows.
void HornUnit(Call& call) {
  const Rules& rules = call.world.rules;
  const bool boost = call.now < Value(call, kHornBoost) + rules.Cost(cost::kHornBoost);
  const Seconds since = call.player.memory.value("horn", Seconds{0});
  const int used = Value(call, kHornUsed);
  if (used < 1 || call.now + 1 < since + rules.Cost(boost ? cost::kHornBoostUnit : cost::kHornUnit))
    return call.Send(Id::Net_updateTempIncome);
  call.player.memory["horn"] = call.now;
  SetValue(call, kHornUsed, used - 1);
  // Any other number in the horn's own answer would bring a guest.
  if (used == 1) return call.Send(Id::Net_HornInfo, 0);
  call.Send(Id::Net_updatePlayerData, "0", kHornUsed, used - 1);
}

void Horn(Call& call) {
  constexpr std::array kFunctions = {CallGuest, RefillHorn, HornUnit};
  kFunctions[static_cast<std::size_t>(call.Number(1, 1, 3) - 1)](call);
}

constexpr Answer kAnswers[] = {
    {Id::Net_sponsorReward, Sponsor},   {Id::Net_wuNvReward, VipGuest},    {Id::Net_MakeUpDifference, PriceGap},
    {Id::Net_RandomEvent, RandomEvent}, {Id::Net_FreeDiamon, FreeDiamond}, {Id::Net_AddGuestsByClick, Horn},
};

}  // namespace

const Feature kEvents{.answers = kAnswers};

}  // namespace server
