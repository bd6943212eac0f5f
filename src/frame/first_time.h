#pragma once

#include <string>

#include "engine/assets/settings.h"

// True once in the life of an installation:
//   if (FirstTime("OpenCardView")) Pointing::ShowFinger(Named("GetDebris"));
inline bool FirstTime(const std::string& key) {
  if (engine::Settings::Has(key)) return false;
  engine::Settings::SetInt(key, 1);
  return true;
}
