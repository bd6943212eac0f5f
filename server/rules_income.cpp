/*
 * Works out what the areas of a map earn and what their staff costs, for single payments and for a
 * stretch of absence. The Take methods decide whether a payment is due and mark it in the Region;
 * the income methods give its amount and change nothing. WhileAway builds on IncomePerDay and
 * PayPerDay, and only reports who leaves, as its map is const.
 */
#include <algorithm>
#include <cmath>

#include "rules/area_group.h"
#include "rules/cost.h"
#include "rules/day_counter.h"
#include "rules/game_clock.h"
#include "rules/times_of_day.h"
#include "server/clock.h"
#include "server/rules.h"

namespace server {
namespace {

constexpr Seconds kClockSlack = 15;  // by which the client's clock may be ahead

constexpr double kShortestService = 5;  // seconds
constexpr int kBarsAtOnce = 2;          // of each guest, when the line was held up

Earns HowItEarns(const Row& area) { return static_cast<Earns>(area.Int("offlineType")); }

// Whether one of these times of the day has come since `settled`, which moves on then.
bool TakeTime(const Player& player, std::string_view times, Seconds& settled, Seconds now) {
  // Game minutes since the player was created, so the times of day follow a calendar of his own.
  const auto minute = [&](Seconds time) { return (time - player.created_at) * kMinutesASecond + kFirstMinute; };
  const std::int64_t from = minute(settled), to = minute(now + kClockSlack);
  for (int time : TimesOfDay(times)) {
    // The last moment with this time of day.
    const std::int64_t last = to - ((to - time) % kMinutesOfDay + kMinutesOfDay) % kMinutesOfDay;
    // In a day of 1440 minutes with to = 2000, time 900 gives last = 900 and time 300 gives 1740.
    // Up to from it is settled already.
    if (last <= from) continue;
    // Includes the slack that to has, or a time reached early would count again once the clock
    // gets there. Several missed times make one payment.
    settled = now + kClockSlack;
    return true;
  }
  return false;
}

}  // namespace

Profit Rules::ProfitOf(const Region& region) const {
  Profit profit;
  for (const auto& [facility, level] : region.facilities) profit.Add(FacilityLevel(region.id, facility, level));
  return profit;
}

int Rules::Accepted(const Region& region) const { return region.day_staff * Area(region.id).Int("customer_num"); }

// The promotion's steps of today, while they last.
float Rules::Boost(const Player& player, Seconds now) const {
  const Table& steps = tables_["ActivityPromo"];
  const bool over = now >= player.day.value(day_counter::kBoostStart, Seconds{0}) + steps.Get(1).Int("Duration");
  if (over || !SameDay(player.day_at, now)) return 1;
  return 1 + steps.Get(player.day.value(day_counter::kBoostSteps, 0)).Float("value") / 100;
}

double Rules::Paid(const Player& player, const Map& map, const Region& region, float amount, Seconds now) const {
  const float income = WithCards(player, map, region.id, amount, {CardEffect::Income, CardEffect::AreaIncome});
  // Rounding comes last: 100 under a buff and a step of 20 gives 100 * 2 * 1.2 = 240 before the
  // packs.
  return Rounded((map.buff_until > now ? income * 2 : income) * Boost(player, now) * Packs(player, map));
}

double Rules::BarIncome(const Player& player, const Map& map, const Region& region, Seconds now) const {
  const Profit profit = ProfitOf(region);
  // Such an area gets its fixed part through FixedIncome, so a bar brings only the service part.
  const bool both = HowItEarns(Area(region.id)) == Earns::FixedAndService;
  return Paid(player, map, region, both ? profit.service : profit.fixed, now);
}

bool Rules::TakeBar(Region& region, Seconds now) const {
  const Row area = Area(region.id);
  const int guests = std::max(1, area.Int("gambler_num") + area.Int("customer_num") * StaffPlaces(region));
  const double each = std::max(kShortestService, static_cast<double>(area.Float("handle_time")));  // seconds
  const double since = static_cast<double>(std::max<Seconds>(0, now - region.bars_at));
  // Bars gather with time up to a limit: with 4 guests of 10 seconds each, 5 seconds add 5 * 4 /
  // 10 = 2 bars, and at most 8 are kept.
  region.bars = std::min<double>(kBarsAtOnce * guests, region.bars + since * guests / each);
  // Moves on a refusal too, as the time up to now is already in bars and would count twice.
  region.bars_at = now;
  if (region.bars < 1) return false;
  --region.bars;
  return true;
}

double Rules::FixedIncome(const Player& player, const Map& map, const Region& region, Seconds now) const {
  const auto times = static_cast<float>(TimesOfDay(Area(region.id).Text("earnTime")).size());
  // A fixed profit of 1200 with 4 times a day pays 300 each time; without times there is nothing
  // to divide by.
  return times > 0 ? Paid(player, map, region, ProfitOf(region).fixed / times, now) : 0;
}

float Rules::DayPay(const Region& region) const {
  const float wage = tables_["SceneAreaStaffSpecies"].Get(region.staff_kind).Float("settlement_price");
  return ::DayPay(Area(region.id).Int("staff_expense_cd"), wage, region.day_staff + region.night_staff);
}

double Rules::ShiftPay(const Region& region) const {
  const std::size_t shifts = TimesOfDay(Area(region.id).Text("payTime")).size();
  return Rounded(DayPay(region) / static_cast<float>(std::max<std::size_t>(1, shifts)));
}

bool Rules::TakeIncomeTime(const Player& player, Region& region, Seconds now) const {
  return TakeTime(player, Area(region.id).Text("earnTime"), region.earned_until, now);
}

bool Rules::TakePayTime(const Player& player, Region& region, Seconds now) const {
  return TakeTime(player, Area(region.id).Text("payTime"), region.paid_until, now);
}

double Rules::IncomePerDay(const Player& player, const Map& map, Seconds now) const {
  Guests guests{.stay = tables_["Scene"].Get(map.id).Float("time_limit"),
                .per_place = Cost(cost::kVisitsPerPlace),
                .per_free = Cost(cost::kVisitsPerFree),
                .per_service = Cost(cost::kVisitsPerService)};
  // A pass of its own, because DayIncome needs the guests of the whole map before the first area's
  // income can be told.
  for (const auto& [id, region] : map.regions) {
    const Row area = Area(id);
    const Earns how = HowItEarns(area);
    if (how == Earns::PerPlace || how == Earns::FixedAndService) guests.at_tables += Accepted(region);
    if (!region.Built(now)) continue;
    guests.free += area.Int("gambler_num");
    guests.rooms += IsOf(AreaGroup::PrivateRoom, area.Text("area_id"));
  }
  guests.free -= kSeatsOfARoom * guests.rooms;

  float sum = 0;
  for (const auto& [id, region] : map.regions) {
    if (!region.Built(now)) continue;
    const float income = DayIncome(HowItEarns(Area(id)), ProfitOf(region), Accepted(region), guests);
    sum += WithCards(player, map, id, income, {CardEffect::Income, CardEffect::AreaIncome});
  }
  // Neither the map's buff nor Boost is in here, unlike in Paid, so WhileAway leaves them out,
  // too.
  return sum * Packs(player, map);
}

double Rules::PayPerDay(const Map& map, Seconds now) const {
  float sum = 0;
  for (const auto& [id, region] : map.regions)
    if (region.Built(now)) sum += DayPay(region);
  return sum;
}

Away Rules::WhileAway(const Player& player, const Map& map, Seconds since, Seconds now) const {
  Away away{.seconds = static_cast<int>(std::min<Seconds>(now - since, LongestAway(player, map)))};
  const double days = static_cast<double>(away.seconds) / kGameDay;
  const double a_day = IncomePerDay(player, map, now) - PayPerDay(map, now);
  away.balance = std::floor(a_day * days);
  if (map.cash + away.balance >= 0) return away;

  away.balance = -std::floor(map.cash);
  // With cash of 0 or more, a_day is negative here: 3 days at -100 with 100 in cash leave 3 + 100
  // / -100 = 2 unpaid days.
  const double unpaid_days = days + map.cash / a_day;
  for (const auto& [id, region] : map.regions) {
    const auto unpaid =
        static_cast<int>(unpaid_days * static_cast<double>(TimesOfDay(Area(id).Text("payTime")).size()));
    // The last one of each shift stays.
    const Away::Staff gone{std::clamp(region.day_staff - 1, 0, unpaid), std::clamp(region.night_staff - 1, 0, unpaid)};
    // 2 unpaid days with 2 pay times each make unpaid 4: of 3 people in a shift 2 leave, of 10
    // people 4. An empty shift gives -1, which is clamped to 0.
    if (gone.day + gone.night > 0) away.gone[id] = gone;
  }
  return away;
}

int Rules::LongestAway(const Player& player, const Map& map) const {
  return ::LongestAway(Cost(cost::kLongestAway), HiredManager(player, ManagerType::offlineType),
                       [&](float time, CardEffect kind) { return WithCards(player, map, 0, time, {kind}); });
}

}  // namespace server
