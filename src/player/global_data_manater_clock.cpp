// The player state's clocks: server time, game clock, online time.

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/assets/settings.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/lessons.h"
#include "frame/reports.h"
#include "net/local_clock.h"
#include "net/whole.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "rules/time_zero.h"

using engine::Settings;

namespace {

using std::chrono::seconds;
constexpr int kMostAhead = 180;  // game minutes; a clock that seems farther ahead has stood still for most of a day

GlobalDataManater::DateTime ToDate(int64_t server_time) {
  const std::chrono::sys_seconds time = kTimeZero + seconds(server_time);
  // Floor rather than truncation keeps moments before 1970 on their own day, so the time of day is
  // never negative.
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(time - day);
  const auto number = [](auto count) { return static_cast<int>(count); };
  return {static_cast<int>(date.year()), number(unsigned(date.month())),  number(unsigned(date.day())),
          number(clock.hours().count()), number(clock.minutes().count()), number(clock.seconds().count())};
}

}  // namespace

double GlobalDataManater::ServerTime() const { return m_curServerTime + LocalClock::Now() - m_loginLocalTime; }

int GlobalDataManater::GetCurServerTimeStamp() const {
  // By the usual rounding mode 1012.5 becomes 1012 and 1013.5 becomes 1014.
  return ToWhole(std::nearbyint(ServerTime()));  // a half to the even number
}

int GlobalDataManater::GetSecondsToFinishTime(int finishTime) const {
  // Falls below 0 once the finish time has passed.
  return Minus(finishTime, GetCurServerTimeStamp());
}

GlobalDataManater::DateTime GlobalDataManater::GetCurrServerTime() const {
  // Floor moves the date on only when a second is complete; at 99.7 this uses 99, while
  // GetCurServerTimeStamp already says 100.
  return ToDate(static_cast<int64_t>(std::floor(ServerTime())));
}

GlobalDataManater::DateTime GlobalDataManater::GetSpecServerTime(int time) { return ToDate(time); }

int64_t GlobalDataManater::GetTimeStamp(const DateTime& time) {
  const std::chrono::year_month_day date{std::chrono::year(time.year), std::chrono::month(time.month),
                                         std::chrono::day(time.day)};
  // The result counts from 1970, so don't compare it with server times, which count from 2010.
  return seconds(std::chrono::sys_days(date).time_since_epoch()).count() + time.hour * 3600 + time.minute * 60 +
         time.second;
}

void GlobalDataManater::SetServerTime(int serverTime) {
  m_loginLocalTime = LocalClock::Now();
  m_curServerTime = serverTime;
}

void GlobalDataManater::UpdateServerTime(int serverTime) {
  // The new time must be in place first, because InitTime works from ServerTime.
  SetServerTime(serverTime);
  InitTime();
}

int GlobalDataManater::MinuteOfServer() const {
  // Dividing by MinuteInterval turns real seconds since the account was made into game minutes. A
  // creation time later than the server's now counts as 0.
  const int minutes = std::max(0, ToWhole((ServerTime() - m_createUserTime) / MinuteInterval));
  return Plus(minutes, OriginHour * MinutesOneHour) % kMinutesOfDay;
}

void GlobalDataManater::InitTime() {
  m_curHour = MinuteOfServer() / MinutesOneHour;
  m_curMinute = MinuteOfServer() % MinutesOneHour;
}

int GlobalDataManater::MinutesBehind() const {
  // Adding a day before the remainder keeps it from going negative across midnight. If a day has
  // 1440 minutes, server 10 and clock 1430 give 20 behind. Server 100 and clock 130 give 1410,
  // which isn't below 1260, so the result is -30, meaning 30 ahead.
  const int behind = (MinuteOfServer() - TotalMinutes() + kMinutesOfDay) % kMinutesOfDay;
  return behind < kMinutesOfDay - kMostAhead ? behind : behind - kMinutesOfDay;
}

void GlobalDataManater::UpdateTime() {
  // The clock moves before the checks below, since CheckRegionTime judges earnings and shifts by
  // TotalMinutes. After 23:59 comes 0:00.
  if (++m_curMinute >= MinutesOneHour) {
    m_curMinute = 0;
    m_curHour = (m_curHour + 1) % HoursOneDay;
  }
  Today->CheckDay(GetCurServerTimeStamp());
  Today->CalPromotionTime();
  CheckRegionTime();
  CheckBuildings(false);
}

void GlobalDataManater::CheckBuildings(bool tellTime) {
  // Indices and own pointers stay valid if a call in the loop makes either list grow, where
  // iterators might not.
  for (size_t i = 0; i < m_mapDataDic.size(); ++i) {
    const std::shared_ptr<MapData> map = m_mapDataDic[i];
    for (size_t k = 0; k < map->RegionDatas.size(); ++k) {
      const std::shared_ptr<RegionData> region = map->RegionDatas[k];
      if (region->Built()) continue;
      region->CalBuildTime();
      // Build times run on for every map, but only the current one reports. Each game minute it
      // reports just the regions that got finished; after a pause, also those still being built.
      if (map->MapId == m_mapId && (tellTime || region->Built())) region->CheckBuildTime(tellTime);
    }
  }
}

bool GlobalDataManater::LevelTimePassed(double since, double seconds) {
  const double now = engine::Time::Level();
  // With since 100 and 10 seconds to wait, 105 is too early and 110 is enough; 3 passes too,
  // because the level time has restarted.
  return since == 0 || now < since || now - since >= seconds;  // a new scene starts its time anew
}

void GlobalDataManater::CheckRegionTime() {
  const std::shared_ptr<MapData> map = GetCurMapData();
  // Read once before the loop, so that several regions can change shift in the same pass although
  // the first one resets the check time.
  const bool may_shift = LevelTimePassed(shift_time_check_, 10);
  for (size_t i = 0; i < map->RegionDatas.size(); ++i) {
    const std::shared_ptr<RegionData> region = map->RegionDatas[i];
    if (!region->Built()) continue;
    if (region->CalEarn(TotalMinutes())) Send({SocketMessage::Net_fixTimeIncome, region->RegionId});
    WorkType shift;
    // CalShift comes last in the test, so it isn't run while shifts are held back. Earnings above
    // don't wait for this.
    if (!may_shift || Lessons::IsTutorial || !region->CalShift(TotalMinutes(), shift)) continue;
    shift_time_check_ = engine::Time::Level();
    Fire("Msg_StaffShift", {region->RegionName, shift});
    Send({SocketMessage::Net_employPay, region->RegionId});
  }
}

void GlobalDataManater::ResetTime() {
  engine::LogInfo("resetTime");
  CheckBuildings(true);
}

void GlobalDataManater::InitOnlineTime() {
  const int today = GetCurrServerTime().day;
  // Without a record neither branch below runs: no earlier day is reported, and today becomes the
  // recorded day.
  const bool recorded = Settings::Has("OnlineTime");
  OnlineTime = Settings::Int("OnlineTime");
  prevOnlineRecordDay = recorded ? Settings::Int("OnlineTimeDay") : today;
  if (recorded && prevOnlineRecordDay == today) {
    Today->ShowAdTimes = Settings::Int("ShowAdTimes");
    Today->PayLottery_First = false;
  } else if (recorded) {
    StartOnlineDay(today);
    Today->ShowAdTimes = 0;
    Today->PayLottery_First = true;
  }
  engine::LogInfo("inti onlineTime:{}", OnlineTime);
  OnlineTimeStart = LocalClock::Now();
}

void GlobalDataManater::StartOnlineDay(int today) {
  // Reports the finished day's total before it is cleared.
  TrackOnlineTime(OnlineTime);
  prevOnlineRecordDay = today;
  OnlineTime = 0;
}

void GlobalDataManater::UpdateOnlineTime(bool pause) {
  // Coming back only restarts the measurement, so the time away isn't counted.
  if (!pause) {
    OnlineTimeStart = LocalClock::Now();
    return;
  }
  const int today = GetCurrServerTime().day;
  prevOnlineRecordDay = Settings::Int("OnlineTimeDay");
  // 100 seconds so far, started at local 50 and paused at 80, make 130. The start isn't moved
  // here, so a resume has to come between two pauses.
  OnlineTime = ToWhole(OnlineTime + LocalClock::Now() - OnlineTimeStart);
  // A stretch that runs over midnight is booked whole on the old day, and the new day starts at 0.
  if (today != prevOnlineRecordDay) StartOnlineDay(today);
  Settings::SetInt("OnlineTime", OnlineTime);
  Settings::SetInt("OnlineTimeDay", prevOnlineRecordDay);
}

void GlobalDataManater::TrackOnlineTime(int time) {
  struct Range {
    int up_to;  // seconds
    const char* event;
  };
  static constexpr Range kRanges[] = {{60, "Duration_1_Min"},
                                      {300, "Duration_1_5_Min"},
                                      {600, "Duration_5_10_Min"},
                                      {1200, "Duration_10_20_Min"},
                                      {1800, "Duration_20_30_Min"}};
  // The bounds are inclusive and must stay ascending, as the first match wins: 60 is in the first
  // range, 61 in the second, and 1801 is past them all.
  const auto range = std::ranges::find_if(kRanges, [time](const Range& one) { return time <= one.up_to; });
  TrackEvent(range == std::end(kRanges) ? "Duration_30_Min" : range->event, "");
}
