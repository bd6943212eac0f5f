#pragma once

#include <string>

// A buff of a map.
struct BuffData {
  BuffData() = default;
  BuffData(std::string id, int end);

  float Seconds() const;  // left; below 0 when it is long over
  bool Running() const;

  std::string Id;  // above 0 as a number when a buff is set
  int End = 0;     // server time
};
