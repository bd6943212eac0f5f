#include "ui/ui_data_manager.h"

#include <utility>

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "engine/log.h"

using engine::Json;
using engine::Settings;

#define PLAYER_SAVE_DATA                                                                                            \
  isEventFirstAppearance, isFirstOpenTaskPage, isFirstOpenBuildPage, isFirstOpenParkingInterface, isFirstStarAward, \
      isFirstUnlockMap, isFirstTaskHint, isFirstChipRoomHint, isChipRoomRecruitHint, isRouletteOpen, isMusicOn,     \
      isSoundOn, isSaveOn, eventFirstFree, eventFirstEnter
static void to_json(Json& nlohmann_json_j, const PlayerSaveData& nlohmann_json_t) {
  NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(NLOHMANN_JSON_TO, PLAYER_SAVE_DATA))
}
static void from_json(const Json& nlohmann_json_j, PlayerSaveData& nlohmann_json_t) {
  const PlayerSaveData nlohmann_json_default_obj;
  NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(NLOHMANN_JSON_FROM_WITH_DEFAULT, PLAYER_SAVE_DATA))
}
#undef PLAYER_SAVE_DATA

UiDataManager::UiDataManager() { Init(); }

void UiDataManager::Init() {
  playerSaveData = {};
  const std::string text = GetData(playerData);
  if (text.empty()) return;
  engine::Guard([] { return std::string(playerData); }, [&] { playerSaveData = Json::parse(text); });
}

void UiDataManager::SaveDataToSettings() const { SaveData(playerData, Json(playerSaveData).dump()); }

bool UiDataManager::FirstTime(bool PlayerSaveData::*hint) {
  if (!std::exchange(playerSaveData.*hint, false)) return false;
  SaveDataToSettings();
  return true;
}

std::string UiDataManager::GetData(const std::string& Key) { return Settings::Text(Key); }
void UiDataManager::SaveData(const std::string& Key, const std::string& Data) { Settings::SetText(Key, Data); }
