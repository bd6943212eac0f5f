/*
 * Stores settings as JSON text, loads them with Init and checks which values survive.
 */
#include "ui/ui_data_manager.h"

#include <gtest/gtest.h>

#include "engine/json.h"
#include "tests/frame/frame_test.h"

namespace {

class UiDataManagerTest : public FrameTest {};

TEST_F(UiDataManagerTest, KeepsSwitchesAndDefaults) {
  struct Case {
    const char* stored;
    bool sound, roulette;
  };
  UiDataManager& data = UiDataManager::Instance();
  // An empty text gives the defaults, and so does the one without its closing brace, although it
  // says false. The unknown key "later" is ignored.
  for (const Case& c : {Case{"", true, false},
                        {R"({"isSoundOn":false,"later":1})", false, false},
                        {R"({"isSoundOn":false)", true, false},
                        {R"({"isRouletteOpen":true,"eventFirstFree":[false,true,true,true]})", true, true}}) {
    SCOPED_TRACE(c.stored);
    UiDataManager::SaveData(UiDataManager::playerData, c.stored);
    data.Init();
    EXPECT_EQ(data.playerSaveData.isSoundOn, c.sound);
    EXPECT_EQ(data.playerSaveData.isRouletteOpen, c.roulette);
  }
  data.playerSaveData.isMusicOn = false;
  data.SaveDataToSettings();
  data.Init();
  EXPECT_FALSE(data.playerSaveData.isMusicOn);
  // Comes from the last case above: saving one changed switch must keep the other loaded values.
  EXPECT_FALSE(data.playerSaveData.eventFirstFree[0]);
  EXPECT_EQ(engine::Json::parse(UiDataManager::GetData("PlayerSaveData")).size(), 15u);
}

}  // namespace
