#pragma once

#include <chrono>
#include <cstdint>

#include "rules/time_zero.h"

// When a limited-time activity is announced, open and over, from its row of table "ActivityCasino": client and server
// ask it alike. In seconds since kTimeZero; on the last one the ranking goes, too.
struct ActivityDates {
  int64_t announced = 0, opens = 0, closes = 0, ends = 0;

  bool OpenAt(int64_t now) const { return opens <= now && now < closes; }
};

template <class Row>
ActivityDates DatesIn(int year, const Row& row) {
  using namespace std::chrono;
  const auto part = [&row](const char* column) { return static_cast<unsigned>(row.Int(column)); };
  const year_month_day day{std::chrono::year(year), month(part("open_month_time")),
                           std::chrono::day(part("open_day_time"))};
  if (!day.ok()) return {};
  const int64_t opens =
      seconds(sys_days(day) - kTimeZero).count() + row.Int("open_hour_time") * 3600 + row.Int("open_minute_time") * 60;
  const int64_t closes = opens + row.Int("persistent_time") * 3600;
  return {opens - row.Int("warming_times") * 60, opens, closes, closes + row.Int("show_time") * 60};
}

// Of the activity that goes on now or is announced, or else of this year's: one of December may last into January, and
// one of January be announced in December.
template <class Row>
ActivityDates DatesOf(const Row& row, int64_t now) {
  const auto today = std::chrono::floor<std::chrono::days>(kTimeZero + std::chrono::seconds(now));
  const int year = static_cast<int>(std::chrono::year_month_day(today).year());
  for (const int near : {year - 1, year + 1})
    if (const ActivityDates dates = DatesIn(near, row); dates.announced <= now && now <= dates.ends) return dates;
  return DatesIn(year, row);
}
