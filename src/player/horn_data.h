#pragma once

// The horn that calls guests.
struct HornData {
  int HornClickCount = -1;
  int HornADTime = 0;
};
