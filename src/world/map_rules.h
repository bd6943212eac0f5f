#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "player/kinds/car_type.h"
#include "world/points/npc_point_type.h"

// What the game's code fixes about its maps: for the game, and for the tool that draws maps from plans. Metres and
// degrees; places are those of the layout texts. All else about a map stands in tables.
namespace map_rules {

// --- waypoints
inline constexpr int kWaypoint = 900000;      // layout texts add it to a waypoint's kind
inline constexpr float kMarkerHeight = 0.7f;  // of a marker above the floor
inline constexpr float kMarkerRadius = 0.5f;
inline constexpr float kSight = 25;       // people walk no farther from one waypoint to the next
inline constexpr float kSameSpot = 0.1f;  // nearer ones are one

// --- vehicles
// What column "traffic" of table "Scene" names.
struct Traffic {
  std::string_view name;
  std::array<CarType, 4> kinds;  // ordinary ones, those of VIPs, of sponsors, buses
  bool backs = false;            // the ordinary ones, into their place
  bool flies = false;            // VIPs and sponsors do
};
inline constexpr Traffic kTraffic[] = {
    {"cars", {CarType::normal_car, CarType::vip_car, CarType::luxury_car, CarType::bus_car}, true},
    {"boats", {CarType::boat, CarType::vip_helicopter, CarType::luxury_helicopter, CarType::loose_pulley}, true, true},
    {"spaceships", {CarType::small_spaceship, CarType::big_spaceship, CarType::ufo_02, CarType::ufo_01}},
    {"carriages", {CarType::normal_carriage, CarType::vip_carriage, CarType::luxury_cemetery, CarType::bus_carriage}},
};
constexpr const Traffic* FindTraffic(std::string_view name) {
  const auto* traffic = std::ranges::find(kTraffic, name, &Traffic::name);
  return traffic == std::end(kTraffic) ? nullptr : traffic;
}

// --- items
// What ties a table to its chairs and waypoints: the whole numbers of its place, one behind the other.
inline std::string RelationKey(float x, float y, float z) {
  std::string key;
  for (float number : {x, y, z}) key += std::to_string(static_cast<int>(number));
  return key;
}

// Models of one kind have the same name up to the first "0".
constexpr std::string_view Family(std::string_view name) { return name.substr(0, name.find('0')); }

// Items that people sit, lie or work at bring their waypoint along, and stand in nobody's way.
struct Seat {
  std::string_view family;
  NPCPointType kind;
  int item = 0;  // of this row of "SceneAreaFacilityLevel" alone, whatever its family
  int places = 1;
  float ahead = 0;   // metres along z
  float turned = 0;  // against the item
};
inline constexpr Seat kSeats[] = {
    {"KVX_K_xiaoshafa", NPCPointType::SofaPoint},
    {"KV3_G_xiaoshafa", NPCPointType::SofaPoint},
    {"KV2_K_xiaoshafa", NPCPointType::SofaPoint},
    {"KV5_G_xiaoshafa", NPCPointType::SofaPoint},
    {"KV6_G_xiaoshafa", NPCPointType::SofaPoint},
    {"KVX_K_dashafa", NPCPointType::SofaPoint, 0, 2},
    {"KV2_K_dashafa", NPCPointType::SofaPoint, 0, 2},
    {"KV6_G_dashafa", NPCPointType::SofaPoint, 0, 2},
    {"KV3_G_tangyi", NPCPointType::GuestPoint},
    {"KV4_CT_yizi", NPCPointType::GuestPoint},
    {"KV4_WQ_tangyi", NPCPointType::GuestPoint},
    {"KV3_G_jiushengta", NPCPointType::StaffPoint},
    {"KV1_K_chuang", NPCPointType::BedPoint},
    {"KV3_SVIPF_dachuang", NPCPointType::BedPoint},
    {"KV4_G_chuang", NPCPointType::BedPoint},
    {"KV5_G_chuang", NPCPointType::BedPoint},
    {"KV6_K_chuang", NPCPointType::BedPoint},
    {"KV3_G_gangqing", NPCPointType::SecondStaffPoint, 0, 1, 0, -90},
    {"", NPCPointType::SecondStaffPoint, 5080501, 1, 2},
};
constexpr const Seat* FindSeat(std::string_view family, int item) {
  const auto* seat =
      std::ranges::find_if(kSeats, [&](const Seat& s) { return s.item != 0 ? s.item == item : s.family == family; });
  return seat == std::end(kSeats) ? nullptr : seat;
}

// Puts an area's facilities into the order in which the game numbers them: by column "icon_sort", highest first. Among
// three, equal ones may change places; the server has known them in this order ever since.
template <class Item, class Rank>
void SortFacilities(std::vector<Item>& items, Rank rank) {
  const auto before = [&](const Item& a, const Item& b) { return rank(a) > rank(b); };
  if (items.size() != 3) return std::ranges::stable_sort(items, before), void();
  for (const auto& [left, right] : {std::pair(0, 1), std::pair(0, 2), std::pair(1, 2)})
    if (before(items[right], items[left])) std::swap(items[left], items[right]);
}

// Tables that are in the way on the first map alone.
inline constexpr std::string_view kLowTables[] = {"KV4_G_chayizhuo", "KV4_JB_zhuozi"};

// Items that let everybody through.
constexpr bool LetsThrough(std::string_view name, int item) {
  constexpr std::array<int, 2> items[] = {{3070401, 3070406}, {2070301, 2070301}, {2080301, 2080301},
                                          {4020401, 4020405}, {3141301, 3141301}, {3070501, 3070506},
                                          {1087101, 1087101}, {5020101, 5020124}};
  constexpr std::string_view families[] = {"KVX_CT_zhuozii", "KV4_CT_chugui", "KV4_G_pingfeng", "KV5_G_dashafa",
                                           "KV5_G_zhishitai"};
  constexpr std::string_view parts[] = {"KV1_K_chaji",      "KV1_G_zhuomian", "KV1_G_shuban",
                                        "KV1_G_yanhuigang", "KV1_G_shuiguo",  "KV1_G_hongjiu"};
  return std::ranges::any_of(items, [&](const auto& r) { return r[0] <= item && item <= r[1]; }) ||
         std::ranges::count(families, Family(name)) > 0 || name.substr(0, name.find('(')) == "KV6_G_lizhutai" ||
         std::ranges::any_of(parts, [&](std::string_view part) { return name.find(part) != name.npos; });
}

// What stands on the board before an area that can be bought: "950", "39.6K", "1.89M".
inline std::string ShortPrice(double price) {
  constexpr double rounds_up = 0.9995;  // with three digits
  for (const auto& [unit, letter] : {std::pair{1e9, 'B'}, {1e6, 'M'}, {1e3, 'K'}})
    if (price >= unit * rounds_up) return fmt::format("{:.3g}{}", price / unit, letter);
  return fmt::format("{:.0f}", price);
}

}  // namespace map_rules
