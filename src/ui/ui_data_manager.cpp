#include "ui/ui_data_manager.h"

#include "engine/json.h"
#include "engine/log.h"
#include "engine/settings.h"

namespace {
constexpr const char* kKey = "PlayerSaveData";
}

UiDataManager::UiDataManager() {
  const std::string text = engine::Settings::Text(kKey);
  if (text.empty()) return;
  engine::Guard([] { return std::string(kKey); }, [&] { playerSaveData = engine::Json::parse(text); });
}

void UiDataManager::SaveDataToSettings() const { engine::Settings::SetText(kKey, engine::Json(playerSaveData).dump()); }
