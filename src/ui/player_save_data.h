#pragma once

#include <array>
#include <nlohmann/json.hpp>

// What the player has switched on this device, and the hints that are still due. Kept as JSON under these names.
struct PlayerSaveData {
  bool isEventFirstAppearance = true;
  bool isFirstOpenTaskPage = true;
  bool isFirstOpenBuildPage = true;
  bool isFirstOpenParkingInterface = true;
  bool isFirstStarAward = true;
  bool isFirstUnlockMap = true;
  bool isFirstTaskHint = true;
  bool isFirstChipRoomHint = true;
  bool isChipRoomRecruitHint = true;
  bool isRouletteOpen = false;  // the roulette button has been unlocked
  bool isMusicOn = true;
  bool isSoundOn = true;
  bool isSaveOn = false;
  std::array<bool, 4> eventFirstFree{true, true, true, true};  // by kind of random event
  std::array<bool, 4> eventFirstEnter{true, true, true, true};
};

#define PLAYER_SAVE_DATA                                                                                            \
  isEventFirstAppearance, isFirstOpenTaskPage, isFirstOpenBuildPage, isFirstOpenParkingInterface, isFirstStarAward, \
      isFirstUnlockMap, isFirstTaskHint, isFirstChipRoomHint, isChipRoomRecruitHint, isRouletteOpen, isMusicOn,     \
      isSoundOn, isSaveOn, eventFirstFree, eventFirstEnter
template <class Json>
void to_json(Json& nlohmann_json_j, const PlayerSaveData& nlohmann_json_t) {
  NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(NLOHMANN_JSON_TO, PLAYER_SAVE_DATA))
}
template <class Json>
void from_json(const Json& nlohmann_json_j, PlayerSaveData& nlohmann_json_t) {
  const PlayerSaveData nlohmann_json_default_obj;
  NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(NLOHMANN_JSON_FROM_WITH_DEFAULT, PLAYER_SAVE_DATA))
}
#undef PLAYER_SAVE_DATA
