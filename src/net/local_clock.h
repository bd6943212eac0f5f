#pragma once

#include <functional>

// The device's own clock, with which the player state measures how far the server's time has gone on since it was last
// told. A run that steps faster than the clock lets it follow the frames: LocalClock::Follow(engine::Time::Real).
class LocalClock {
 public:
  static double Now();                                  // seconds; only differences mean something
  static void Follow(std::function<double()> seconds);  // an empty one goes back to the device's
};
