/*
 * Turns the music off on the settings page, initialises UiDataManager again and checks that the
 * choice was kept.
 */
#include <gtest/gtest.h>

#include "tests/support/game.h"
#include "ui/ui_data_manager.h"

TEST(Settings, MusicStaysOffAfterTheNextStart) {
  support::Game game;
  game.EnterMap();
  game.Step(2);
  game.Tap("SettingButton");
  game.Step(1);
  game.Tap("music");
  game.Tap("closeBtn");
  game.Step(1);
  UiDataManager::Instance().Init();
  EXPECT_FALSE(UiDataManager::Instance().playerSaveData.isMusicOn);
}
