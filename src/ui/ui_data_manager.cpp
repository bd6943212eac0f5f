#include "ui/ui_data_manager.h"

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "engine/log.h"

using engine::Json;
using engine::Settings;

UiDataManager::UiDataManager() { Init(); }

void UiDataManager::Init() {
  playerSaveData = {};
  const std::string text = GetData(playerData);
  if (text.empty()) return;
  engine::Guard([] { return std::string(playerData); }, [&] { playerSaveData = Json::parse(text); });
}

void UiDataManager::SaveDataToSettings() const { SaveData(playerData, Json(playerSaveData).dump()); }

std::string UiDataManager::GetData(const std::string& Key) { return Settings::Text(Key); }
void UiDataManager::SaveData(const std::string& Key, const std::string& Data) { Settings::SetText(Key, Data); }
void UiDataManager::ClearCache() { Settings::DeleteAll(); }
