#pragma once

#include <functional>

#include "server/player.h"

namespace server {

constexpr int kSecondsOfDay = 24 * 60 * 60;
constexpr double kLatestTime = 60.0 * 365 * kSecondsOfDay;  // the client counts seconds in 32 bits
constexpr bool SameDay(Seconds one, Seconds other) { return one / kSecondsOfDay == other / kSecondsOfDay; }

// What the accounts keep of it from one run to the next.
struct ClockState {
  double time = 0;   // the latest
  double ahead = 0;  // of the system's clock
};

// The server's time. It runs `speed` times as fast as the source, and never back: when the source is set back, in a run
// or between two, it goes on from where it was. Without a source it is the system's clock, also when that is put right
// meanwhile.
class Clock {
 public:
  using Source = std::function<double()>;  // seconds since 2010-01-01

  Clock(Source source, double speed, ClockState kept);

  Seconds Now();
  ClockState State();
  void Advance(Seconds seconds) { time_ += static_cast<double>(seconds); }  // for trying out what takes days

 private:
  double Exact();

  bool follows_system_;
  double speed_;
  double ahead_;  // when it was last kept
  double time_;
  Source source_;
  double source_time_;  // at the last look
};

}  // namespace server
