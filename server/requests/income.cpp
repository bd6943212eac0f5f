#include <algorithm>
#include <cmath>
#include <optional>

#include "server/requests/requests.h"

namespace server {
namespace {

// First fields of an income line.
constexpr int kIncome = 1, kExpense = 2;
constexpr int kAtFixedTime = 1, kByBar = 2;
constexpr int kDismissal = 1;  // first field of a staff line

constexpr int kDoubleIncome = 1;  // the one buff there is
constexpr Seconds kBuffSeconds = 30 * 60;
constexpr Seconds kShortestAway = 60;

void PayBar(Call& call) {
  Region& region = call.BuiltRegion(1);
  const int index = call.Number(2, 1, 99);
  if (!call.world.rules.TakeBar(region, call.now)) throw Refusal("more income than guests");
  const double amount = call.world.rules.BarIncome(call.player, call.OnMap(), region, call.now);
  call.EarnCash(amount);
  // On the way in and, unless the line is too long for him, on the way out: nothing tells the two apart here.
  if (call.world.rules.Area(region.id).Text("area_id") == "chip_room") call.Count(Deed::kExchange);
  call.Send(Id::Net_updateIncome, kIncome, kByBar, region.id, amount, index);
  call.SendMapValues();
}

// What the area earns at fixed times; nothing when it was paid already.
std::optional<double> EarnFixedIncome(Call& call, Region& region) {
  if (!call.world.rules.TakeIncomeTime(call.player, region, call.now)) return {};
  const double amount = call.world.rules.FixedIncome(call.player, call.OnMap(), region, call.now);
  call.EarnCash(amount);
  return amount;
}

void PayFixedIncome(Call& call) {
  Region& region = call.BuiltRegion(1);
  const std::optional<double> amount = EarnFixedIncome(call, region);
  if (!amount) throw Refusal("paid already");
  call.Send(Id::Net_updateIncome, kIncome, kAtFixedTime, region.id, *amount);
  call.SendMapValues();
}

// Of staff that isn't paid one leaves each shift, but for the last.
bool SomeLeave(Region& region) {
  bool any = false;
  for (int* staff : {&region.day_staff, &region.night_staff}) {
    if (*staff < 2) continue;
    --*staff;
    any = true;
  }
  return any;
}

// What the map's cash allows of the pay for a shift; nothing when it was paid already.
std::optional<double> TakePay(Call& call, Region& region) {
  if (!call.world.rules.TakePayTime(call.player, region, call.now)) return {};
  const double amount = std::min(call.world.rules.ShiftPay(region), call.OnMap().cash);
  call.EarnCash(-amount);
  return amount;
}

void PayStaff(Call& call) {
  Region& region = call.BuiltRegion(1);
  const std::optional<double> paid = TakePay(call, region);
  if (!paid) throw Refusal("paid already");
  call.Send(Id::Net_updateIncome, kExpense, 0, region.id, *paid);
  if (*paid < call.world.rules.ShiftPay(region) && SomeLeave(region))
    call.Send(Id::Net_updateEmploy, kDismissal, region.id, 0, region.day_staff, region.night_staff);
  call.SendMapValues();
}

// What was earned while away is paid at the return; the claim adds the doubled or tripled part.
void ClaimAway(Call& call) {
  const int times = call.Number(1, 1, 3);
  Map& map = call.OnMap();
  if (times > 1 && map.away_income <= 0) throw Refusal("nothing to claim");
  if (times == 3) {
    call.PayDiamonds(call.world.tables["Scene"].Get(map.id).Int("zuan_num"));
    call.SendDiamonds();
  }
  call.EarnCash(map.away_income * (times - 1));
  map.away_income = 0;
  call.SendMapValues();
}

void StartBuff(Call& call) {
  const int buff = call.Number(1, kDoubleIncome, kDoubleIncome);
  Map& map = call.OnMap();
  map.buff_until = call.now + kBuffSeconds;
  call.Send(Id::Net_updateBuffData, map.id, buff, kBuffSeconds);
}

constexpr Answer kAnswers[] = {
    {Id::Net_fixTimeIncome, PayFixedIncome}, {Id::Net_immediateIncome, PayBar}, {Id::Net_employPay, PayStaff},
    {Id::Net_offlineIncome, ClaimAway},      {Id::Net_getBuffer, StartBuff},
};

}  // namespace

const Feature kIncomes{.answers = kAnswers};

Away ReturnTo(Call& call, Map& map) {
  call.ActOn(map);
  const Seconds since = std::exchange(map.active_at, call.now);
  if (call.now - since < kShortestAway) {  // an earlier income may still be claimed
    for (auto& [id, region] : map.regions) {
      if (!region.Built(call.now)) continue;  // the client asks for both at their very minute
      EarnFixedIncome(call, region);
      TakePay(call, region);
    }
    return {};
  }

  Away away = call.world.rules.WhileAway(call.player, map, since, call.now);
  map.away_income = std::max(0.0, away.balance);
  call.EarnCash(away.balance);
  for (auto& [id, region] : map.regions) region.earned_until = region.paid_until = std::max(region.built_at, call.now);
  std::vector<std::string> report = {map.id, Field(away.seconds), Field(away.balance),
                                     Field(static_cast<int>(away.gone.size()))};
  for (const auto& [id, gone] : away.gone)
    for (int field : {id, 0, gone.day, gone.night}) report.push_back(Field(field));
  report.push_back(Field(call.now - since));  // of which the seconds above are paid
  call.SendList(Id::Net_updateOfflineCash, report);
  return away;
}

void LetGo(Map& map, const Away& away) {
  for (const auto& [id, gone] : away.gone) {
    Region& region = map.regions.at(id);
    region.day_staff -= gone.day;
    region.night_staff -= gone.night;
  }
}

std::string WakeUp(World& world, Player& player) {
  const Request none(Id::Net_command);
  Call call(world, player, none);
  call.Send(Id::Net_updateServerTime, call.now);
  LetGo(player.CurrentMap(), ReturnTo(call, player.CurrentMap()));
  call.SendMapValues();
  world.accounts.Changed(player);
  return call.TakeAnswer();
}

}  // namespace server
