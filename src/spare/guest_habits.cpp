/*
 * Picks a guest's next step by weighted chance from the table row of the current map and guest
 * type. The public methods gather the columns that are possible now, and Decide reads their
 * weights for the round and draws one. Where a region has a leave column, that column joins the
 * draw or, at 100, wins without one.
 */
#include "spare/guest_habits.h"

#include <algorithm>

#include "frame/tables/cs_extensions.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "rules/area_group.h"
#include "world/points/point_manager.h"
#include "world/probability_util.h"

using CustomId = GuestHabits::CustomId;
using Names = DataNPCManager::Names;

namespace {

Row Habits(CustomId state) {
  return Row::With(DataNPCManager::File_Name,
                   {{"scene_id", Player().m_mapId}, {"guest_type", CSExtensions::EnumToString(state)}});
}

bool AnyOpen(const Names& kinds) { return std::ranges::any_of(kinds, PointManager::IsOpen); }

// Cells are counted from round 1, and the last one serves all later rounds. For "10|40|100", round
// 2 gives min(2, 3) - 1 = 1, so "40"; round 7 gives index 2, so "100". A round of 0 would wrap
// around, which Decide rules out beforehand.
std::string Weight(const Row& habits, const std::string& column, int round) {
  const std::vector<std::string> rounds = habits.List(column, '|');
  return rounds.empty() ? "" : rounds[std::min<size_t>(round, rounds.size()) - 1];
}

// `leave`: the column that sends it away, or "".
std::string Decide(CustomId state, Names columns, const std::string& leave, int round) {
  if (round < 1) return "";
  if (!leave.empty()) columns.push_back(leave);
  const Row habits = Habits(state);
  std::map<std::string, std::string> weights;
  for (const std::string& column : columns) weights[column] = Weight(habits, column, round);
  return !leave.empty() && weights[leave] == "100" ? leave : ProbabilityUtil::GetRegionByProbability(columns, weights);
}

std::string LeaveColumn(const std::string& regionName) {
  if (IsOf(AreaGroup::Table, regionName)) return "leave_poker";
  if (IsOf(AreaGroup::Machine, regionName)) return "leave_machine";
  // With "" Decide adds no leave column, so guests in other regions are not sent away.
  return IsOf(AreaGroup::PrivateRoom, regionName) ? "leave_vip_room" : "";
}

}  // namespace

float GuestHabits::GetBornTime() { return Habits(CustomId::original).Float("born_time"); }

std::string GuestHabits::GetBorn(CustomId state) {
  Names areas{"born_area_1", "born_area_2"};
  std::erase_if(areas, [](const std::string& area) { return !PointManager::IsOpen(area); });
  return Decide(state, areas, "", 1);
}

std::string GuestHabits::GetFirstEntrace(CustomId state) {
  Names places;
  for (const char* game : {"black_jack", "baccarat", "roulette", "texas_poker"})
    if (places.empty() && PointManager::IsOpen(game)) places.emplace_back(game);
  if (AnyOpen(KindsOf({AreaGroup::PrivateRoom}))) places.emplace_back("vip_room");
  return places.empty() ? "leave_area" : Decide(state, places, "", 1);
}

std::string GuestHabits::GetLeaveFromMachine(CustomId state) {
  // The poker and exit columns stand in every draw; service needs an open place for meals.
  Names places{"poker"};
  if (AnyOpen(KindsOf({AreaGroup::Meal}))) places.emplace_back("service");
  places.emplace_back("leave_area");
  return Decide(state, places, "", 1);
}

std::string GuestHabits::GetFirstPlay(CustomId state) { return Decide(state, {"act_sit", "act_play_1"}, "", 1); }

std::string GuestHabits::GetPlayAction(CustomId state, const std::string& regionName, int playCount) {
  // This type ignores region and count, and draws as in the first round.
  if (state == CustomId::original) return GetFirstPlay(state);
  return Decide(state, {"act_sit"}, LeaveColumn(regionName), playCount);
}

std::string GuestHabits::GetHavePlay(CustomId state, const std::string& regionName, int playCount) {
  Names motions{"act_applause_1"};
  // Calling for service is possible after the first round alone.
  if (playCount == 1) motions.emplace_back("act_callservice_1");
  return Decide(state, motions, LeaveColumn(regionName), playCount);
}

std::string GuestHabits::GetPlay(CustomId state, const std::string& /*regionName*/, int playCount) {
  // The empty region leaves out the leave column, so this answer never sends the guest away.
  return GetHavePlay(state, "", playCount);
}
