#include "server/clock.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "rules/time_zero.h"

namespace server {
namespace {

double SystemSeconds() {
  using namespace std::chrono;
  return duration<double>(system_clock::now() - kTimeZero).count();
}

}  // namespace

Clock::Clock(Source source, double speed, ClockState kept)
    : source_(source ? std::move(source) : SystemSeconds),
      speed_(speed),
      source_time_(source_()),
      time_(std::max({source_time_, kept.time, kept.ahead > 0 ? SystemSeconds() + kept.ahead : 0})) {}

double Clock::Exact() {
  const double now = source_();
  time_ += std::max(0.0, now - std::exchange(source_time_, now)) * speed_;
  return time_;
}

Seconds Clock::Now() { return static_cast<Seconds>(Exact()); }

ClockState Clock::State() {
  const double now = Exact();
  return {now, std::max(0.0, now - SystemSeconds())};
}

}  // namespace server
