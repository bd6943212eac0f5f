#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "rules/table.h"

// When an area earns or pays: minutes of the game's day, in a cell such as "08_00|20_00".
inline std::vector<int> TimesOfDay(std::string_view cell) {
  std::vector<int> minutes;
  for (const std::string_view time : rules::Split(cell, '|')) {
    const std::vector<std::string_view> parts = rules::Split(time, '_');
    if (parts.size() != 2) continue;
    minutes.push_back(std::clamp(rules::ToInt(parts[0]), 0, 24) * 60 + std::clamp(rules::ToInt(parts[1]), 0, 59));
  }
  return minutes;
}
