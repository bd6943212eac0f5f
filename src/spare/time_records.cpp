/*
 * Keeps moments in the settings as text, counted in steps of 100 ns, and works out from them how
 * many seconds, minutes or hours have passed. The longer intervals are built on the seconds, so
 * they share their rule for a key without a record. Beside that it makes MD5 sums of files and
 * streams.
 */
#include "spare/time_records.h"

#include <fmt/chrono.h>

#include <chrono>
#include <iterator>

#include "engine/assets/files.h"
#include "engine/assets/md5.h"
#include "engine/assets/settings.h"
#include "engine/log.h"
#include "frame/tables/extension_string.h"
#include "rules/time_zero.h"

using engine::LogInfo;
using engine::Settings;
using std::chrono::floor;
using std::chrono::system_clock;

namespace {

// 100 ns since the year 1.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10000000>>;

int64_t TicksNow() {
  constexpr std::chrono::sys_time<Ticks> begin = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
  return (floor<Ticks>(system_clock::now()) - begin).count();
}

std::tm Today() {
  const std::time_t now = system_clock::to_time_t(system_clock::now());
  // localtime_r fills this struct of ours, not a static buffer that other threads share.
  std::tm local{};
  localtime_r(&now, &local);
  return local;
}

// Since the moment stored under the key; nothing when there is none.
std::chrono::seconds Elapsed(const std::string& key) {
  if (!Settings::Has(key)) return {};
  return floor<std::chrono::seconds>(Ticks(TicksNow() - ToLong(Settings::Text(key))));
}

}  // namespace

int64_t SecondsFromStart(int64_t timeTicks) {
  const auto start = kTimeZero + std::chrono::seconds(timeTicks);
  const auto now = system_clock::now();
  LogInfo("Start time:{}", start);
  LogInfo("now time:{}", floor<std::chrono::seconds>(now));
  // Positive while the start lies ahead and negative after it. The cast cuts toward zero, so 1.5 s
  // ahead gives 1.
  return std::chrono::duration_cast<std::chrono::seconds>(start - now).count();
}

bool IsWeekend() { return Today().tm_wday == 0 || Today().tm_wday == 6; }

void RecordCurTime(const std::string& key) { Settings::SetText(key, std::to_string(TicksNow())); }

void RecordCurDay(const std::string& key) { Settings::SetInt(key, Today().tm_mday); }

int CalSecondInterval(const std::string& key) { return static_cast<int>(Elapsed(key).count()); }

int CalMinuteInterval(const std::string& key, int secondToMinute) {
  const int seconds = CalSecondInterval(key);
  // A remainder of at least secondToMinute counts as a further minute: 150 s with 30 gives 2 + 1 =
  // 3. With the default of 60 nothing is added, as a remainder is at most 59. Without the test of
  // the key, a secondToMinute of 0 would give 1 where nothing is recorded.
  return seconds / 60 + (Settings::Has(key) && seconds % 60 >= secondToMinute);
}

int CalHourInterval(const std::string& key, int minuteToHour) {
  const int minutes = CalSecondInterval(key) / 60;
  // Works on whole minutes: 5400 s are 90 minutes, which with a minuteToHour of 30 gives 1 + 1 =
  // 2.
  return minutes / 60 + (Settings::Has(key) && minutes % 60 >= minuteToHour);
}

int CalDayInterval(const std::string& key) { return Settings::Has(key) ? Today().tm_mday - Settings::Int(key) : -1; }

std::string CalMD5(const std::string& filePath) {
  const std::optional<std::string> bytes = engine::ReadFile(filePath);
  return bytes ? engine::Md5(*bytes) : "0";
}

std::string GetMd5FromStream(std::istream& stream) {
  return engine::Md5(std::string(std::istreambuf_iterator<char>(stream), {}));
}
