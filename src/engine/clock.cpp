/*
 * Holds the game's time in file-level variables that Advance moves together once a frame and the
 * getters only read.
 */
#include "engine/clock.h"

namespace engine {

namespace {
float delta = 0, unscaled = 0, scale = 1;
double now = 0, real = 0, level_start = 0;
int64_t frame = 0;
}  // namespace

float Time::Delta() { return delta; }
float Time::UnscaledDelta() { return unscaled; }
double Time::Now() { return now; }
double Time::Real() { return real; }
double Time::Level() { return now - level_start; }
int64_t Time::Frame() { return frame; }
float Time::Scale() { return scale; }
void Time::SetScale(float value) { scale = value < 0 ? 0 : value; }

void Time::Advance(float unscaled_delta) {
  unscaled = unscaled_delta;
  // The scale counts at this moment only: SetScale during a frame leaves Delta as it is until the
  // next Advance. 0.02 seconds at scale 0.5 give 0.01.
  delta = unscaled * scale;
  real += unscaled;
  now += delta;
  ++frame;
}

// The frame count runs on across a restart.
void Time::Restart() {
  delta = unscaled = 0;
  scale = 1;
  now = real = level_start = 0;
}

void Time::LevelLoaded() { level_start = now; }

}  // namespace engine
