#pragma once

#include "frame/singleton.h"
#include "scene/player_save_data.h"

// Keeps the player's own switches and hints between runs.
class UiDataManager : public Singleton<UiDataManager> {
 public:
  UiDataManager();

  PlayerSaveData playerSaveData;

  void SaveDataToSettings() const;
};
