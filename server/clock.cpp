#include "server/clock.h"

#include <algorithm>
#include <chrono>

namespace server {
namespace {

double SystemSeconds() {
  using namespace std::chrono;
  constexpr sys_days kBase = 2010y / January / 1;
  return duration<double>(system_clock::now() - kBase).count();
}

}  // namespace

Clock::Clock(Source source, double speed, double ahead)
    : source_(source ? std::move(source) : SystemSeconds),
      speed_(speed),
      source_start_(source_()),
      start_(ahead > 0 ? std::max(source_start_, SystemSeconds() + ahead) : source_start_) {}

double Clock::Exact() {
  latest_ = std::max(latest_, start_ + (source_() - source_start_) * speed_);
  return latest_;
}

Seconds Clock::Now() { return static_cast<Seconds>(Exact()); }

double Clock::Ahead() { return std::max(0.0, Exact() - SystemSeconds()); }

}  // namespace server
