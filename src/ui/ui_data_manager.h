#pragma once

#include <string>

#include "frame/singleton.h"
#include "ui/player_save_data.h"

// Keeps the player's own switches and hints between runs.
class UiDataManager : public Singleton<UiDataManager> {
 public:
  UiDataManager();

  static constexpr const char* playerData = "PlayerSaveData";  // key of the stored record

  PlayerSaveData playerSaveData;

  void Init();
  void SaveDataToSettings() const;  // whoever changes a switch calls it
  // As the FirstTime() of frame/first_time.h, for a hint of this record: it is still due, and settled by asking.
  bool FirstTime(bool PlayerSaveData::*hint);

  static std::string GetData(const std::string& Key);
  static void SaveData(const std::string& Key, const std::string& Data);
};
