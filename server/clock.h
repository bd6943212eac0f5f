#pragma once

#include <functional>

#include "server/player.h"

namespace server {

constexpr int kSecondsOfDay = 24 * 60 * 60;
constexpr bool SameDay(Seconds one, Seconds other) { return one / kSecondsOfDay == other / kSecondsOfDay; }

// The server's time. It runs `speed` times as fast as the source, and never back, from one run to the next either: what
// it is ahead of the system's clock is kept with the accounts.
class Clock {
 public:
  using Source = std::function<double()>;  // seconds since 2010-01-01; the system's clock when empty

  Clock(Source source, double speed, double ahead);

  Seconds Now();
  double Ahead();
  void Advance(Seconds seconds) { start_ += static_cast<double>(seconds); }  // for trying out what takes days

 private:
  double Exact();

  Source source_;
  double speed_;
  double source_start_;
  double start_;
  double latest_ = 0;
};

}  // namespace server
