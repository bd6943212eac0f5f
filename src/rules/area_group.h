#pragma once

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <vector>

// What guests do in an area, by the word that its name holds: "viproom_2" is a private room. A new kind of area is a
// row here, what guests do there (`ServiceOf`), and the waypoints it needs (`tools/plan/area_checks.cpp`).
enum class AreaGroup { Table, Machine, PrivateRoom, Meal, Show, Leisure };

struct GroupedArea {
  const char* name;
  AreaGroup group;
};
inline constexpr GroupedArea kGroupedAreas[] = {
    {"roulette", AreaGroup::Table},      {"baccarat", AreaGroup::Table},        {"texas_poker", AreaGroup::Table},
    {"black_jack", AreaGroup::Table},    {"slot_machine", AreaGroup::Machine},  {"pull_machine", AreaGroup::Machine},
    {"viproom", AreaGroup::PrivateRoom}, {"nroom", AreaGroup::PrivateRoom},     {"bar", AreaGroup::Meal},
    {"restaurant", AreaGroup::Meal},     {"game_area", AreaGroup::Show},        {"racecourse", AreaGroup::Show},
    {"bbq", AreaGroup::Leisure},         {"swimming_pool", AreaGroup::Leisure}, {"hot_spring", AreaGroup::Leisure},
    {"ski_resort", AreaGroup::Leisure},  {"shuttle_time", AreaGroup::Leisure},  {"future_race", AreaGroup::Leisure},
    {"secret_room", AreaGroup::Leisure}, {"dance_hall", AreaGroup::Leisure},    {"haunted_house", AreaGroup::Leisure},
    {"altar_area", AreaGroup::Leisure},
};

inline std::vector<std::string> KindsOf(std::initializer_list<AreaGroup> groups) {
  std::vector<std::string> names;
  for (const GroupedArea& kind : kGroupedAreas)
    if (std::find(groups.begin(), groups.end(), kind.group) != groups.end()) names.emplace_back(kind.name);
  return names;
}

inline bool IsOf(AreaGroup group, std::string_view area) {
  return std::any_of(std::begin(kGroupedAreas), std::end(kGroupedAreas),
                     [&](const GroupedArea& kind) { return kind.group == group && area.find(kind.name) != area.npos; });
}
