/*
 * Checks the areas of a map against what the game expects of them and reports each breach as a
 * mistake of the site, without stopping at the first. Run looks for missing areas, then takes the
 * present ones in turn. For each, Kinds lists the waypoints in the game's numbering, and that one
 * list serves the checks of Needs, kNumbered and the staff. Floors are compared with the table
 * SceneArea, and items are checked for standing inside and for being told apart.
 */
#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "tools/plan/site.h"

namespace plan {
namespace {

// Kinds of waypoints that an area must offer; `name` is the area's, or its begin when it ends in "_".
struct Need {
  // `map` is the id of the one map that the entry is for; when empty, it holds on each map.
  std::string_view map, name;
  std::vector<std::pair<NPCPointType, int>> kinds;  // at least so many
};
// Entries add up: on map 2, vipcar_area must meet the general one, with a GuestPoint and a
// GetOffPoint, and also the one for map 2, with a BornPoint.
const std::vector<Need>& Needs() {
  static const std::vector<Need> needs = {
      {"", "born_area", {{BornPoint, 1}}},
      {"", "leave_area", {{LeavePoint, 1}}},
      {"", "other", {{MovePoint, 12}}},
      {"", "chip_room", {{LineUpPoint, 1}, {GuestPoint, 1}, {StaffPoint, 1}, {CardPoint, 1}}},
      {"", "street_area", {{GuestPoint, 2}}},
      {"", "manager_area", {{StaffPoint, 4}, {WritePoint, 1}, {MovePoint, 2}, {SofaPoint, 1}}},
      {"", "service_table", {{StaffPoint, 1}, {SecondStaffPoint, 1}, {MovePoint, 1}}},
      {"",
       "parking_area",
       {{BornPoint, 1}, {LineUpPoint, 1}, {LeavePoint, 1}, {GetOffPoint, 1}, {StaffPoint, 1}, {CardPoint, 1}}},
      {"", "ship_area", {{BornPoint, 1}, {LineUpPoint, 1}, {LeavePoint, 1}, {GetOffPoint, 1}, {CardPoint, 1}}},
      {"", "bus_area", {{BornPoint, 1}, {GuestPoint, 1}, {LeavePoint, 1}, {GetOffPoint, 1}}},
      {"", "vipcar_area", {{GuestPoint, 1}, {GetOffPoint, 1}}},
      {"", "sponsor_car", {{GetOffPoint, 1}, {CardPoint, 1}}},
      {"2", "vipcar_area", {{BornPoint, 1}}},
      {"2", "sponsor_car", {{BornPoint, 1}, {MovePoint, 1}}},
      {"", "restaurant", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {MovePoint, 1}}},
      {"", "bar", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {MovePoint, 1}}},
      {"", "bbq", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {GoSwimPoint, 1}, {SwimmingPoint, 1}}},
      {"", "swimming_pool", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {GoSwimPoint, 1}, {SwimmingPoint, 2}}},
      {"", "hot_spring", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {GoSwimPoint, 1}, {SwimmingPoint, 1}}},
      {"", "ski_resort", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {GetOffPoint, 1}, {GatePoint, 1}}},
      {"", "shuttle_time", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {MovePoint, 2}}},
      {"", "future_race", {{GuestPoint, 1}, {LineUpPoint, 1}, {GetOffPoint, 1}, {MovePoint, 1}}},
      {"", "game_area", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {SecondStaffPoint, 1}}},
      {"", "racecourse", {{GuestPoint, 1}, {LineUpPoint, 1}, {BornPoint, 1}, {StaffPoint, 4}, {LeavePoint, 4}}},
      {"", "secret_room", {{GuestPoint, 1}, {LineUpPoint, 1}}},
      {"", "dance_hall", {{GuestPoint, 1}, {LineUpPoint, 1}, {MovePoint, 2}}},
      {"", "haunted_house", {{GuestPoint, 1}, {LineUpPoint, 1}, {MovePoint, 3}}},
      {"", "altar_area", {{GuestPoint, 2}, {LineUpPoint, 1}, {SecondStaffPoint, 1}, {MovePoint, 1}}},
      {"", "roulette", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {WatchPoint, 1}, {MovePoint, 1}}},
      {"", "baccarat", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {WatchPoint, 1}, {MovePoint, 1}}},
      {"", "texas_poker", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {WatchPoint, 1}, {MovePoint, 1}}},
      {"", "black_jack", {{GuestPoint, 1}, {LineUpPoint, 1}, {StaffPoint, 1}, {WatchPoint, 1}, {MovePoint, 1}}},
      {"", "slot_machine", {{GuestPoint, 1}, {LineUpPoint, 1}}},
      {"", "pull_machine", {{GuestPoint, 1}, {LineUpPoint, 1}}},
      {"", "nroom_", {{GuestPoint, 1}, {StaffPoint, 1}, {SecondStaffPoint, 1}, {MovePoint, 1}}},
      {"", "viproom_", {{GuestPoint, 1}, {StaffPoint, 1}, {SecondStaffPoint, 1}, {MovePoint, 1}, {BedPoint, 1}}},
      {"", "guest_room_", {{LineUpPoint, 1}, {BedPoint, 1}, {MovePoint, 1}}},
  };
  return needs;
}

// Areas that every map has.
constexpr std::string_view kEverywhere[] = {"born_area",   "leave_area", "chip_room",   "service_table", "manager_area",
                                            "oxygen_room", "bus_area",   "sponsor_car", "vipcar_area"};

// Waypoints that the game finds by their number in the area.
struct Numbered {
  // `number` counts from 0 in the order of Kinds, so 22 asks for at least 23 waypoints.
  std::string_view map, area;
  size_t number;
  NPCPointType kind;
};
constexpr Numbered kNumbered[] = {
    {"2", "stairs", 22, MovePoint}, {"2", "black_jack", 5, GuestPoint}, {"5", "sponsor_car", 0, GetOffPoint}};

bool Fits(std::string_view need, std::string_view area) {
  // The added "_" lets "nroom_" fit both "nroom" and "nroom_3", but not "nroom3". A need without
  // "_" at its end must match in full, so "bar" does not fit "bar_2".
  return need.ends_with('_') ? (std::string(area) + "_").starts_with(need) : need == area;
}

// Metres that a floor may lie below and above the middle of its area's trigger: farther below, taps meet the trigger a
// metre from where it seems to be; farther above, the floor hides the highlight.
constexpr double kBelow = 1.1, kAbove = 0.6;

class Checker {
 public:
  Checker(Site& site, const Tables& tables) : site_(site), tables_(tables) {}

  void Run() {
    for (const std::string_view name : kEverywhere)
      if (std::ranges::find(site_.areas, name, &Area::name) == site_.areas.end())
        site_.Mistake(1, fmt::format("the map has no {}", name));
    // Kept across areas, so tables in different areas are compared, too.
    std::set<std::string> keys;
    for (const Area& area : site_.areas) {
      const std::vector<NPCPointType> kinds = Kinds(area);
      for (const Need& need : Needs()) {
        if ((!need.map.empty() && need.map != site_.map->id) || !Fits(need.name, area.name)) continue;
        for (const auto& [kind, least] : need.kinds)
          if (const auto there = std::ranges::count(kinds, kind); there < least)
            site_.Mistake(area.line,
                          fmt::format("{} needs {} {} points and has {}", area.name, least, PointName(kind), there));
      }
      // The size is compared first, so a list that is too short is reported and not read past its
      // end.
      for (const Numbered& n : kNumbered)
        if (n.map == site_.map->id && n.area == area.name && (kinds.size() <= n.number || kinds[n.number] != n.kind))
          site_.Mistake(area.line, fmt::format("waypoint number {} of {} must be a {} point", n.number, area.name,
                                               PointName(n.kind)));
      CheckStaff(area, kinds);
      CheckHeight(area);
      for (const Item& item : area.items) {
        if (area.room && !area.Holds(item.at))
          site_.Mistake(item.line, fmt::format("{} stands outside of {}", item.family, area.name));
        // An item counts as a table here only when a seat of the area carries its key. Seats know
        // their table by this key alone, which is made from the table's place, so two tables must
        // not share one.
        const bool tied = std::ranges::count(area.seats, RelationKey(*site_.map, item.at), &Item::relation) > 0;
        if (tied && !keys.insert(RelationKey(*site_.map, item.at)).second)
          site_.Mistake(item.line, "two tables stand too near to be told apart; move one by a metre");
      }
    }
  }

 private:
  // In the order in which the game numbers them: free ones first, then what each facility brings.
  std::vector<NPCPointType> Kinds(const Area& area) const {
    // The order of these steps is the numbering. With two free waypoints and an item that has a
    // seat of its own, three chairs and one tied waypoint, the numbers are 0 and 1, then 2, then 3
    // to 5, then 6. Reordering items therefore renumbers waypoints. A waypoint whose relation
    // matches no item is left out.
    std::vector<NPCPointType> kinds;
    for (const Waypoint& p : area.points)
      if (p.relation.empty()) kinds.push_back(p.kind);
    for (const Item& item : area.items) {
      // Asks for the seat under the item's list number times 100 plus 1, such as 1201 for list 12;
      // an item without one adds nothing here.
      if (const map_rules::Seat* seat = map_rules::FindSeat(map_rules::Family(item.family), item.list * 100 + 1))
        kinds.push_back(seat->kind);
      const std::string key = RelationKey(*site_.map, item.at);
      for (const Item& seat : area.seats)
        if (seat.relation == key) kinds.push_back(GuestPoint);
      for (const Waypoint& p : area.points)
        if (p.relation == key) kinds.push_back(p.kind);
    }
    return kinds;
  }

  // Half of the staff works by day, the other half by night, each at a place of its own.
  void CheckStaff(const Area& area, const std::vector<NPCPointType>& kinds) {
    // Halving drops the odd one: a staff_max of 9 asks for 4 places, and 1 asks for none.
    // SecondStaffPoint does not count.
    const int most = tables_["SceneArea"].Get(area.id).Int("staff_max");
    if (const auto places = std::ranges::count(kinds, StaffPoint); places < most / 2)
      site_.Mistake(area.line, fmt::format("{} employs {} by day and by night but has {} Staff points", area.name,
                                           most / 2, places));
  }

  // The game puts what taps and highlights of an area meet at a height of its own.
  void CheckHeight(const Area& area) {
    const Row row = tables_["SceneArea"].Get(area.id);
    // Areas with id 0 and those whose showInUI is 0 are not compared; manager_area is, even with a
    // 0 there.
    if (area.id == 0 || (row.Text("showInUI") == "0" && area.name != "manager_area")) return;
    const double height = row.Float("height");
    // With a height of 2 the floor may lie from 0.9 to 2.6.
    if (area.floor < height - kBelow || area.floor > height + kAbove)
      site_.Mistake(area.line, fmt::format("the floor of {} is at {} but its height in table SceneArea is {:.2f}",
                                           area.name, area.floor, height));
  }

  Site& site_;
  const Tables& tables_;
};

}  // namespace

void CheckAreas(Site& site, const Tables& tables) { Checker(site, tables).Run(); }

}  // namespace plan
