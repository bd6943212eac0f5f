#pragma once

#include <functional>

// The device's uptime, with which the player state measures how far the server's time has gone on since it was last
// told: whoever sets the system clock changes nothing. A run that steps faster than the clock lets it follow the
// frames: LocalClock::Follow(engine::Time::Real).
class LocalClock {
 public:
  static double Now();                                  // seconds; only differences mean something
  static double Uptime();                               // of the device, with the seconds in which it slept
  static void Follow(std::function<double()> seconds);  // an empty one goes back to the uptime
};
