#pragma once

#include <cstdint>

namespace engine {

// The four clocks, in seconds; all stand still between two frames.
class Time {
 public:
  static float Delta();  // scaled length of this frame; 0 while the scale is 0
  static float UnscaledDelta();
  static double Now();     // scaled seconds since the start
  static double Real();    // unscaled seconds since the start
  static double Level();   // scaled seconds since the scene was loaded
  static int64_t Frame();  // grows by one each frame
  static float FixedStep() { return 0.02f; }
  static float Scale();
  static void SetScale(float scale);

 private:
  friend class Engine;
  friend class Scenes;
  static void Advance(float unscaled_delta);
  static void Restart();
  static void LevelLoaded();
};

}  // namespace engine
