#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "world/points/npc_point_type.h"

// What the game's code fixes about its maps: for the game, and for the tool that draws maps from plans. Metres and
// degrees; places are those of the layout texts. All else about a map stands in table "Scene".
namespace map_rules {

// --- waypoints
inline constexpr int kWaypoint = 900000;      // layout texts add it to a waypoint's kind
inline constexpr float kMarkerHeight = 0.7f;  // of a marker above the floor
inline constexpr float kMarkerRadius = 0.5f;
inline constexpr float kSight = 25;       // people walk no farther from one waypoint to the next
inline constexpr float kSameSpot = 0.1f;  // nearer ones are one

// --- regions
// Height of the middle of a region's trigger, a box one metre high: taps and highlights need the floor near it.
struct Storey {
  std::string_view map;
  float height;
  std::array<std::string_view, 12> regions;
};
inline constexpr Storey kStoreys[] = {
    {"1", 7, {"nroom_1", "nroom_2", "nroom_3", "viproom", "guest_room_1", "guest_room_2"}},
    {"2", -20, {"ship_area"}},
    {"2",
     7.2f,
     {"chip_room", "black_jack", "roulette", "slot_machine", "pull_machine", "nroom_1", "nroom_2", "nroom_3",
      "manager_area"}},
    {"2", 16, {"swimming_pool", "bbq", "viproom_1", "viproom_2", "service_table"}},
    {"3",
     3.7f,
     {"nroom_1", "nroom_2", "nroom_3", "nroom_4", "nroom_5", "nroom_6", "nroom_7", "nroom_8", "viproom_1", "viproom_2",
      "viproom_3", "viproom_4"}},
    {"3", 4.28f, {"game_area"}},
    {"4", -2.86f, {"parking_area"}},
    {"4", 1.2f, {"chip_room"}},
    {"4", 0.69f, {"bar"}},
    {"4", 2.37f, {"restaurant", "nroom_1"}},
    {"4", 3.85f, {"oxygen_room", "nroom_2", "nroom_3"}},
    {"4", 5.5f, {"manager_area", "guest_room"}},
    {"4", 6.96f, {"viproom_1"}},
    {"4", 11.29f, {"viproom_2", "ski_resort"}},
    {"4", 1.54f, {"hot_spring", "texas_poker"}},
    {"5",
     4.43f,
     {"nroom_1", "nroom_2", "nroom_3", "nroom_4", "nroom_5", "nroom_6", "guest_room_1", "guest_room_2", "viproom_1",
      "viproom_2"}},
    {"5", 2.94f, {"future_race", "shuttle_time"}},
    {"5", 1.9f, {"slot_machine", "texas_poker", "pull_machine", "oxygen_room", "manager_area"}},
    {"5", 2.2f, {"service_table"}},
    {"101", 1.89f, {"chip_room", "service_table"}},
    {"101", 10.8f, {"dance_hall", "nroom_1", "nroom_2"}},
    {"101",
     6.17f,
     {"secret_room", "oxygen_room", "manager_area", "guest_room_1", "guest_room_2", "viproom_1", "viproom_2"}},
    {"101", -3.73f, {"haunted_house"}},
};
constexpr float TriggerHeight(std::string_view map, std::string_view region) {
  for (const Storey& storey : kStoreys)
    if (storey.map == map && std::ranges::count(storey.regions, region) > 0) return storey.height;
  return 0.7f;
}

// --- vehicle bays: every level of the car park or landing beyond its first adds one
struct BayRow {  // side by side: two numbers are fixed, the third runs along x or z
  std::string_view map;
  int first_item;  // row of "SceneAreaFacilityLevel" that adds the first of them
  char along;
  float across, y, turn;
  std::array<float, 13> places;  // 0: no more
};
inline constexpr BayRow kBayRows[] = {
    {"1", 1020102, 'z', 21.69f, 0.66f, -90, {60.95f, 64.3f, 67.93f, 38.25f, 35.1f, 31.9f}},
    {"2", 2020102, 'x', 99.77f, -19.68f, 0, {31, 38.16f, 45.49f, 52.55f, 59.72f, 66.84f}},
    {"3", 3020102, 'x', 212.46f, 0.78f, 180, {70, 73.2f, 76.4f, 79.5f, 82.76f, 85.89f, 88.96f}},
    {"4",
     4020102,
     'z',
     18.85f,
     -2.86f,
     -90,
     {58.98f, 62.13f, 65.3f, 68.88f, 72.05f, 75.31f, 37.15f, 33.98f, 30.07f, 26.9f, 24, 20.83f, 16.97f}},
    {"5", 5020102, 'x', 18.09f, 0, -180, {55.85f, 51.4f, 47, 42.67f, 38.3f}},
    {"5", 5020107, 'x', 5.2f, 0, 0, {38.3f, 42.67f, 47, 51.4f, 55.85f, 60.23f}},
    {"5", 5020113, 'x', 18.09f, 0, -180, {69.84f, 74.22f, 78.59f, 82.97f, 87.4f, 91.77f}},
    {"5", 5020119, 'x', 5.2f, 0, 0, {69.84f, 74.22f, 78.59f, 82.97f, 87.4f, 91.77f}},
    {"101", 101020102, 'x', 69.87f, 0.6f, 0, {132.8f, 136.1f, 139.4f, 142.7f, 146}},
    {"101", 101020107, 'x', 53.96f, 0.6f, 180, {129.5f, 132.8f, 136.1f, 139.4f, 142.7f, 146}},
};
// see(item, x, y, z, turn) for the bays of a map in the order in which they are built.
template <class See>
constexpr void ForEachBay(std::string_view map, See&& see) {
  for (const BayRow& row : kBayRows) {
    if (row.map != map) continue;
    for (int i = 0; i < static_cast<int>(row.places.size()) && row.places[i] != 0; ++i) {
      const float x = row.along == 'x' ? row.places[i] : row.across, z = row.along == 'x' ? row.across : row.places[i];
      see(row.first_item + i, x, row.y, z, row.turn);
    }
  }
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
