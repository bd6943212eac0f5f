#include "net/local_clock.h"

#include <chrono>

namespace {
std::function<double()> source;
}

double LocalClock::Now() {
  if (source) return source();
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void LocalClock::Follow(std::function<double()> seconds) { source = std::move(seconds); }
