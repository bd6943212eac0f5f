#pragma once

#include <string>

// Seconds until the area is finished, 0 once it is or when nobody builds there.
int BuildingSecondsLeft(const std::string& area);
std::string ClockText(int seconds);  // "25:01:01"
