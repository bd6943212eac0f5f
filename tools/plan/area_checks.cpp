#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "tools/plan/site.h"

namespace plan {
namespace {

// Kinds of waypoints that an area must offer; `name` is the area's, or its begin when it ends in "_".
struct Need {
  std::string_view map, name;
  std::vector<std::pair<int, int>> kinds;  // kind, at least so many
};
const std::vector<Need>& Needs() {
  static const std::vector<Need> needs = {
      {"", "born_area", {{kBorn, 1}}},
      {"", "leave_area", {{kLeave, 1}}},
      {"", "other", {{kMove, 12}}},
      {"", "chip_room", {{kLineUp, 1}, {kGuest, 1}, {kStaff, 1}, {kCard, 1}}},
      {"", "street_area", {{kGuest, 2}}},
      {"", "manager_area", {{kStaff, 4}, {kWrite, 1}, {kMove, 2}, {kSofa, 1}}},
      {"", "service_table", {{kStaff, 1}, {kSecondStaff, 1}, {kMove, 1}}},
      {"", "parking_area", {{kBorn, 1}, {kLineUp, 1}, {kLeave, 1}, {kGetOff, 1}, {kStaff, 1}, {kCard, 1}}},
      {"", "ship_area", {{kBorn, 1}, {kLineUp, 1}, {kLeave, 1}, {kGetOff, 1}, {kCard, 1}}},
      {"", "bus_area", {{kBorn, 1}, {kGuest, 1}, {kLeave, 1}, {kGetOff, 1}}},
      {"", "vipcar_area", {{kGuest, 1}, {kGetOff, 1}}},
      {"", "sponsor_car", {{kGetOff, 1}, {kCard, 1}}},
      {"2", "vipcar_area", {{kBorn, 1}}},
      {"2", "sponsor_car", {{kBorn, 1}, {kMove, 1}}},
      {"", "restaurant", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kMove, 1}}},
      {"", "bar", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kMove, 1}}},
      {"", "bbq", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kGoSwim, 1}, {kSwimming, 1}}},
      {"", "swimming_pool", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kGoSwim, 1}, {kSwimming, 2}}},
      {"", "hot_spring", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kGoSwim, 1}, {kSwimming, 1}}},
      {"", "ski_resort", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kGetOff, 1}, {kGate, 1}}},
      {"", "shuttle_time", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kMove, 2}}},
      {"", "future_race", {{kGuest, 1}, {kLineUp, 1}, {kGetOff, 1}, {kMove, 1}}},
      {"", "game_area", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kSecondStaff, 1}}},
      {"", "racecourse", {{kGuest, 1}, {kLineUp, 1}, {kBorn, 1}, {kStaff, 4}, {kLeave, 4}}},
      {"", "secret_room", {{kGuest, 1}, {kLineUp, 1}}},
      {"", "dance_hall", {{kGuest, 1}, {kLineUp, 1}, {kMove, 2}}},
      {"", "haunted_house", {{kGuest, 1}, {kLineUp, 1}, {kMove, 3}}},
      {"", "altar_area", {{kGuest, 2}, {kLineUp, 1}, {kSecondStaff, 1}, {kMove, 1}}},
      {"", "roulette", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kWatch, 1}, {kMove, 1}}},
      {"", "baccarat", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kWatch, 1}, {kMove, 1}}},
      {"", "texas_poker", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kWatch, 1}, {kMove, 1}}},
      {"", "black_jack", {{kGuest, 1}, {kLineUp, 1}, {kStaff, 1}, {kWatch, 1}, {kMove, 1}}},
      {"", "slot_machine", {{kGuest, 1}, {kLineUp, 1}}},
      {"", "pull_machine", {{kGuest, 1}, {kLineUp, 1}}},
      {"", "nroom_", {{kGuest, 1}, {kStaff, 1}, {kSecondStaff, 1}, {kMove, 1}}},
      {"", "viproom_", {{kGuest, 1}, {kStaff, 1}, {kSecondStaff, 1}, {kMove, 1}, {kBed, 1}}},
      {"", "guest_room_", {{kLineUp, 1}, {kBed, 1}, {kMove, 1}}},
  };
  return needs;
}

// Areas that every map has.
constexpr std::string_view kEverywhere[] = {"born_area",   "leave_area", "chip_room",   "service_table", "manager_area",
                                            "oxygen_room", "bus_area",   "sponsor_car", "vipcar_area"};

// Waypoints that the game finds by their number in the area.
struct Numbered {
  std::string_view map, area;
  size_t number;
  int kind;
};
constexpr Numbered kNumbered[] = {
    {"2", "stairs", 22, kMove}, {"2", "black_jack", 5, kGuest}, {"5", "sponsor_car", 0, kGetOff}};

bool Fits(std::string_view need, std::string_view area) {
  return need.ends_with('_') ? (std::string(area) + "_").starts_with(need) : need == area;
}

class Checker {
 public:
  Checker(Site& site, const Tables& tables) : site_(site), tables_(tables) {}

  void Run() {
    for (const std::string_view name : kEverywhere)
      if (std::ranges::find(site_.areas, name, &Area::name) == site_.areas.end())
        site_.Mistake(1, fmt::format("the map has no {}", name));
    std::set<std::string> keys;
    for (const Area& area : site_.areas) {
      const std::vector<int> kinds = Kinds(area);
      for (const Need& need : Needs()) {
        if ((!need.map.empty() && need.map != site_.map->id) || !Fits(need.name, area.name)) continue;
        for (const auto& [kind, least] : need.kinds)
          if (const auto there = std::ranges::count(kinds, kind); there < least)
            site_.Mistake(area.line,
                          fmt::format("{} needs {} {} points and has {}", area.name, least, PointName(kind), there));
      }
      for (const Numbered& n : kNumbered)
        if (n.map == site_.map->id && n.area == area.name && (kinds.size() <= n.number || kinds[n.number] != n.kind))
          site_.Mistake(area.line, fmt::format("waypoint number {} of {} must be a {} point", n.number, area.name,
                                               PointName(n.kind)));
      CheckStaff(area, kinds);
      for (const Item& item : area.items) {
        if (area.room && !area.Holds(item.at))
          site_.Mistake(item.line, fmt::format("{} stands outside of {}", item.family, area.name));
        const bool tied = std::ranges::count(area.seats, RelationKey(*site_.map, item.at), &Item::relation) > 0;
        if (tied && !keys.insert(RelationKey(*site_.map, item.at)).second)
          site_.Mistake(item.line, "two tables stand too near to be told apart; move one by a metre");
      }
    }
  }

 private:
  // In the order in which the game numbers them: free ones first, then what each facility brings.
  std::vector<int> Kinds(const Area& area) const {
    std::vector<int> kinds;
    for (const Waypoint& p : area.points)
      if (p.relation.empty()) kinds.push_back(p.kind);
    for (const Item& item : area.items) {
      if (const int own = PointOfFamily(Family(item.family))) kinds.push_back(own);
      const std::string key = RelationKey(*site_.map, item.at);
      for (const Item& seat : area.seats)
        if (seat.relation == key) kinds.push_back(kGuest);
      for (const Waypoint& p : area.points)
        if (p.relation == key) kinds.push_back(p.kind);
    }
    return kinds;
  }

  // Half of the staff works by day, the other half by night, each at a place of its own.
  void CheckStaff(const Area& area, const std::vector<int>& kinds) {
    const Table& areas = tables_["SceneArea"];
    const int most = std::atoi(areas.Cell(areas.Row(std::to_string(area.id)), "staff_max").c_str());
    if (const auto places = std::ranges::count(kinds, kStaff); places < most / 2)
      site_.Mistake(area.line, fmt::format("{} employs {} by day and by night but has {} Staff points", area.name,
                                           most / 2, places));
  }

  Site& site_;
  const Tables& tables_;
};

}  // namespace

void CheckAreas(Site& site, const Tables& tables) { Checker(site, tables).Run(); }

}  // namespace plan
