#pragma once

#include <string>

#include "engine/assets/settings.h"

// True once in the life of an installation:
//   if (FirstTime("FirstTaskEnter")) TrackEvent("ftue_35_taskEnter");
// What a player must not miss asks when it has happened, as he may close the game before.
inline bool FirstTime(const std::string& key) {
  if (engine::Settings::Has(key)) return false;
  engine::Settings::SetInt(key, 1);
  return true;
}
