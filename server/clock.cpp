#include "server/clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <utility>

#include "rules/time_zero.h"

namespace server {
namespace {

// 0 in place of what can't be right, as after a start with an empty battery.
double Believed(double time) { return time > 0 && time < kLatestTime ? time : 0; }

double SystemSeconds() {
  using namespace std::chrono;
  return Believed(duration<double>(system_clock::now() - kTimeZero).count());
}

// Of the machine, with the seconds in which it slept.
double Uptime() {
  std::timespec time{};
  ::clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// What the game was ahead of the system's clock counts until that has caught up: it may only have been behind then.
double Begin(double time, ClockState kept) {
  const double system = SystemSeconds();
  const double ahead = kept.ahead > 0 && system < kept.time ? system + kept.ahead : 0;
  return std::max({time, kept.time, ahead});
}

}  // namespace

Clock::Clock(Source source, double speed, ClockState kept)
    : follows_system_(!source && speed == 1),
      speed_(speed),
      ahead_(kept.ahead),
      time_(Begin(source ? Believed(source()) : SystemSeconds(), kept)),
      source_(source ? std::move(source) : Uptime),
      source_time_(source_()) {}

double Clock::Exact() {
  const double now = source_();
  time_ += std::max(0.0, now - std::exchange(source_time_, now)) * speed_;
  if (follows_system_) time_ = std::max(time_, SystemSeconds());
  return time_;
}

Seconds Clock::Now() { return static_cast<Seconds>(Exact()); }

ClockState Clock::State() {
  const double now = Exact(), system = SystemSeconds();
  return {now, system > 0 ? std::max(0.0, now - system) : ahead_};
}

}  // namespace server
