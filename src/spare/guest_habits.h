#pragma once

#include <string>

#include "guests/data_npc_manager.h"

// Guests who decide anew after every round, by table "NPCParameter". Cells like "10|40|100" hold a weight for the first
// round, the second, and all later ones; at 100 the guest surely gets up. Answers are columns of the table.
struct GuestHabits {
  using CustomId = DataNPCManager::CustomId;

  // --- on the way in and out
  static float GetBornTime();  // seconds between two guests
  static std::string GetBorn(CustomId state);
  static std::string GetFirstEntrace(CustomId state);
  static std::string GetLeaveFromMachine(CustomId state);

  // --- at a table or machine, after so many rounds; "" before the first one
  static std::string GetFirstPlay(CustomId state);
  static std::string GetPlayAction(CustomId state, const std::string& regionName, int playCount);
  static std::string GetHavePlay(CustomId state, const std::string& regionName, int playCount);
  static std::string GetPlay(CustomId state, const std::string& regionName, int playCount);  // stays in any case
};
