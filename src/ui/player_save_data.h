#pragma once

#include <array>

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
