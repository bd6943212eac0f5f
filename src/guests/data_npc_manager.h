#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "frame/tables/enum_names.h"

// What guests choose, by the weights of table "NPCParameter" for the current map: a row for each state that a guest can
// be in, a column for each thing to choose. An area is named by its kind, for PointManager::GetCorrectRegionName; ""
// when nothing is open or has a weight.
class DataNPCManager {
 public:
  GAME_ENUM_IN_CLASS(CustomId, original = 1, playedPoker, playedMachine, playedService, couples)
  using Names = std::vector<std::string>;

  static constexpr const char* File_Name = "NPCParameter";

  static void Init();  // once a map

  // --- where to; `regionName` is where the guest is now and no choice
  static std::string GetFirstTrip(CustomId state);   // "street_area" or "chip_room"
  static std::string GetOriginArea(CustomId state);  // a group: "poker", "machine", "service" or "vip_room"
  static std::string GetArea(std::string_view regionName, std::string_view group, CustomId state);
  static std::string GetPokerArea(std::string_view regionName, CustomId state);
  static std::string GetMachineArea(std::string_view regionName, CustomId state);
  static std::string GetServiceArea(std::string_view regionName, CustomId state);
  static std::string GetVipRoomArea(std::string_view regionName, CustomId state);
  static std::string GetNextServiceArea(std::string_view regionName, const Names& used);
  static std::string GetLeaveFromPoker(CustomId state);  // when the dealer has gone; "": nothing more
  static std::string GetLeaveFromVIP(CustomId state);
  // The same for the characters of the cards.
  static std::string GetPokerArea();
  static std::string GetServiceArea();
  static std::string GetVipRoomArea();

  // --- what to do
  static std::string Choose(CustomId state, const Names& columns);
  static int GetLeavePoker(CustomId state) { return Number(state, "leave_poker"); }  // rounds that it plays
  static int GetLeaveMachine(CustomId state) { return Number(state, "leave_machine"); }

 private:
  using Weights = std::map<std::string, std::string>;

  static const Weights& Row(CustomId state) { return weights.at(static_cast<size_t>(state)); }
  static int Number(CustomId state, const char* column);
  static Names Wanted(Names kinds, CustomId state);

  static std::array<Weights, 6> weights;  // by state
};
