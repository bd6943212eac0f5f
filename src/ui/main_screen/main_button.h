#pragma once

#include <string>
#include <vector>

#include "engine/value.h"

// A button of the main screen, as the feature behind it wants it:
//   const MainButton kMail("SettingButton", {.page = "androidSettingPlanePage", .news = MailWaits});
struct MainButton {
  struct Way {
    const char* page = "";  // what a tap opens
    engine::Values given = {};
    const char* in_activity = nullptr;  // in its place while a limited-time activity is played
    void (*opened)() = nullptr;         // after it has opened
    void (*press)() = nullptr;          // in place of opening a page
    bool (*news)() = nullptr;           // has a red dot while this holds
    bool (*shown)() = nullptr;          // is there while this holds
  };
  MainButton(std::string button, Way way);

  std::string button;
  Way way;
  static const std::vector<MainButton>& All();
};
