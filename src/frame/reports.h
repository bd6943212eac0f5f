#pragma once

#include <map>
#include <string>

// Tells how the game is played. On a desktop nobody collects such reports: they go to the log. Never put an account, a
// token or an id of the device into one.
void TrackEvent(const std::string& name, const std::string& data = "");
void TrackEvent(const std::string& name, const std::map<std::string, std::string>& properties);
void TrackSecondDayEvent();  // the player came back on the day after the first one
void AskForRating();         // after something that went well
