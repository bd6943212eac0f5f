/*
 * Loads the player's switches and hints from one JSON text in the settings and writes them back as
 * a whole. The constructor reads the record; later changes live in memory until
 * SaveDataToSettings() is called, which FirstTime() does by itself.
 */
#include "ui/ui_data_manager.h"

#include <utility>

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "engine/log.h"

using engine::Settings;
using nlohmann::json;

// What a stored record lacks keeps its default.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PlayerSaveData, isEventFirstAppearance, isFirstOpenTaskPage,
                                                isFirstOpenBuildPage, isFirstOpenParkingInterface, isFirstStarAward,
                                                isFirstUnlockMap, isFirstTaskHint, isFirstChipRoomHint,
                                                isChipRoomRecruitHint, isRouletteOpen, isMusicOn, isSoundOn, isSaveOn,
                                                eventFirstFree, eventFirstEnter)

UiDataManager::UiDataManager() { Init(); }

void UiDataManager::Init() {
  // Defaults come first: they hold when nothing is stored, and also when parsing fails, as the
  // assignment below is then not reached.
  playerSaveData = {};
  const std::string text = GetData(playerData);
  if (text.empty()) return;
  engine::Guard([] { return std::string(playerData); }, [&] { playerSaveData = json::parse(text); });
}

void UiDataManager::SaveDataToSettings() const { SaveData(playerData, json(playerSaveData).dump()); }

bool UiDataManager::FirstTime(bool PlayerSaveData::*hint) {
  // Clears the hint while reading it: the first call gives true and saves, later ones give false
  // and write nothing.
  if (!std::exchange(playerSaveData.*hint, false)) return false;
  SaveDataToSettings();
  return true;
}

std::string UiDataManager::GetData(const std::string& Key) { return Settings::Text(Key); }
void UiDataManager::SaveData(const std::string& Key, const std::string& Data) { Settings::SetText(Key, Data); }
