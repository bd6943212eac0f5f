/*
 * Reads the boot clock, whose whole seconds and nanoseconds become one double, unless Follow has
 * put another source in its place.
 */
#include "net/local_clock.h"

#include <ctime>

namespace {
std::function<double()> source;
}

double LocalClock::Now() { return source ? source() : Uptime(); }

double LocalClock::Uptime() {
  std::timespec time{};
  ::clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

void LocalClock::Follow(std::function<double()> seconds) { source = std::move(seconds); }
