#pragma once

#include "rules/card_effect.h"

// What a game day brings and costs. The client shows it, the server pays it for the time away.
inline constexpr int kGameDay = 720;     // seconds
inline constexpr int kSeatsOfARoom = 3;  // places of the house that each private room takes

// How an area earns: column "offlineType" of "SceneArea".
enum class Earns { Fixed = 1, PerRoom, PerVisitor, PerPlace, FixedAndService, PerFree, PerGuest };

// What the facilities of an area bring, summed up.
struct Profit {
  float fixed = 0, service = 0;

  template <class Row>
  void Add(const Row& facility_level) {
    if (facility_level.Int("profit_type") != 1) return;
    fixed += facility_level.Float("profit");
    service += facility_level.Float("profit_2");
  }
};

// The guests of a whole map.
struct Guests {
  int rooms = 0;      // guest rooms that stand
  int free = 0;       // places outside of them
  int at_tables = 0;  // served at a time, where somebody has to serve them
  float stay = 0;     // seconds
  // Visits during a stay, from table "Cost".
  int per_place = 0, per_free = 0, per_service = 0;
};

// `served` guests at a time are served in this area.
inline float DayIncome(Earns how, const Profit& profit, int served, const Guests& all) {
  const auto visits = [&all](float each, float guests) {
    return all.stay > 0 ? each * guests * kGameDay / all.stay : 0;
  };
  const auto number = [](int guests) { return static_cast<float>(guests); };
  switch (how) {
    case Earns::PerRoom:
      return visits(profit.fixed, 2 * (number(all.free) + number(all.rooms)));
    case Earns::PerVisitor:
      return visits(profit.fixed, number(all.at_tables));
    case Earns::PerPlace:
      return visits(profit.fixed, number(all.per_place) * number(served));
    case Earns::FixedAndService:
      return profit.fixed + visits(profit.service, number(all.per_service) * number(served));
    case Earns::PerFree:
      return visits(profit.fixed, number(all.per_free) * number(all.free));
    case Earns::PerGuest:
      return visits(profit.fixed, number(all.free));
    default:
      return profit.fixed;
  }
}

// Wages, paid every `interval` seconds.
inline float DayPay(int interval, float wage, int staff) {
  return interval >= 1 ? static_cast<float>(kGameDay / interval) * (wage * static_cast<float>(staff)) : 0;
}

// Seconds away that still earn, of `longest` from table "Cost". The manager's row is an empty one for who hasn't hired
// him; `with_cards(amount, kind)` tells what the player's cards make of an amount.
template <class Row, class WithCards>
int LongestAway(int longest, const Row& manager, const WithCards& with_cards) {
  return static_cast<int>(with_cards(static_cast<float>(longest + manager.Int("value")), CardEffect::TimeAway));
}
