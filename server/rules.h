#pragma once

#include <initializer_list>

#include "rules/card_effect.h"
#include "rules/day_income.h"
#include "server/player.h"
#include "server/tables.h"

namespace server {

constexpr int kMostId = 1'000'000'000;

// What happened on a map while the player was away.
struct Away {
  int seconds = 0;     // that count
  double balance = 0;  // income without pay; below 0 when the cash had to help out
  struct Staff {
    int day = 0, night = 0;
  };
  std::map<int, Staff> gone{};  // by area: those who left when nobody paid them
};

// The amounts of the game, from its tables. Single precision wherever the client shows the same number.
class Rules {
 public:
  explicit Rules(const Tables& tables);

  // The value after the player's card effects of these kinds; region 0 = none.
  float WithCards(const Player& player, const Map& map, int region, float value,
                  std::initializer_list<CardEffect> kinds) const;
  // What the player's packs make of the income of that map.
  float Packs(const Player& player, const Map& map) const;
  int Cost(int row) const;

  // A map with the areas that are open from the start, staffed so that the first guests pay.
  Map NewMap(const std::string& id, Seconds now) const;
  Region NewRegion(const Row& area) const;
  // A facility above its last level stands at that one until the tables have its own again.
  void KeepToLevels(Map& map) const;
  // Oxygen, prosperity and stars follow from what stands on the map.
  void Recount(Map& map, Seconds now) const;

  Row Area(int region) const;
  // Empty for who hasn't hired him.
  Row HiredManager(const Player& player, ManagerType manager) const;
  // Empty when the region has no such facility or it has no such level.
  Row FacilityLevel(int region, int facility, int level) const;
  // Finished areas that the player has built.
  int AreasBuilt(const Map& map, Seconds now) const;
  // What the facility's next level is, and costs. Empty at the last one.
  Row NextLevel(const Region& region, int facility) const;
  float UpgradePrice(const Player& player, const Map& map, const Region& region, const Row& level) const;
  int BuildingSeconds(const Player& player, const Map& map, const Row& area) const;
  // Places of one shift.
  int StaffPlaces(const Region& region) const;
  // What an area needs before it earns anything.
  int Oxygen(const Region& region) const;

  // Payments that the client asks for. A service bar pays at once; the others come at fixed times of the game day.
  double BarIncome(const Player& player, const Map& map, const Region& region, Seconds now) const;
  // Counts a bar that a guest has filled. False when there can't have been so many guests since the last ones.
  bool TakeBar(Region& region, Seconds now) const;
  double FixedIncome(const Player& player, const Map& map, const Region& region, Seconds now) const;
  double ShiftPay(const Region& region) const;
  // Counts the area's last time of income, or of pay. False when it was counted before.
  bool TakeIncomeTime(const Player& player, Region& region, Seconds now) const;
  bool TakePayTime(const Player& player, Region& region, Seconds now) const;

  // The whole map in a game day.
  double IncomePerDay(const Player& player, const Map& map, Seconds now) const;
  double PayPerDay(const Map& map, Seconds now) const;
  Away WhileAway(const Player& player, const Map& map, Seconds since, Seconds now) const;
  // Longest time away that still earns.
  int LongestAway(const Player& player, const Map& map) const;

 private:
  Profit ProfitOf(const Region& region) const;
  int Accepted(const Region& region) const;
  float DayPay(const Region& region) const;
  float Boost(const Player& player, Seconds now) const;
  double Paid(const Player& player, const Map& map, const Region& region, float amount, Seconds now) const;

  const Tables& tables_;
  std::map<std::pair<std::string, int>, Row> levels_;  // by family and level
};

// Areas such as streets and landing places are no business: nobody builds them and they keep no record.
bool IsBusiness(const Row& area);
// Money in whole hundredths.
double Rounded(double amount);

}  // namespace server
