#pragma once

#include <string>

// A buff of a map, counted down by the game clock.
struct BuffData {
  BuffData() = default;
  BuffData(std::string id, const std::string& end);  // `end` is a server time
  BuffData(std::string id, int seconds);

  bool Running() const;

  std::string Id;     // above 0 as a number when a buff is set
  float Seconds = 0;  // left
};
