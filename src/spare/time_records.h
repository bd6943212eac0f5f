#pragma once

#include <cstdint>
#include <iosfwd>
#include <string>

// Moments kept in the settings, and how long ago they were; marks of files.
int64_t SecondsFromStart(int64_t timeTicks);  // until so many seconds after 2010 began
bool IsWeekend();
void RecordCurTime(const std::string& key);  // in the settings, as the following
void RecordCurDay(const std::string& key);
int CalSecondInterval(const std::string& key);
int CalMinuteInterval(const std::string& key, int secondToMinute = 60);
int CalHourInterval(const std::string& key, int minuteToHour = 60);
int CalDayInterval(const std::string& key);       // days of the month; -1 when nothing is recorded
std::string CalMD5(const std::string& filePath);  // "0" when there is no such file
std::string GetMd5FromStream(std::istream& stream);
