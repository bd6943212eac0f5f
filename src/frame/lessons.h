#pragma once

#include "frame/buses/msg_dispatcher.h"

// What everybody may ask of the lessons and tell them. TutorialManager teaches them.
struct Lessons {
  inline static bool EnableTutorial = false;    // the guided lesson may start at all
  inline static bool IsTutorial = false;        // a lesson is running
  inline static bool IsSecondTutorial = false;  // one of the later ones
  inline static bool GuideSpeaks = false;       // where the main screen has its lower bar

  static bool FirstLesson() { return IsTutorial && !IsSecondTutorial; }
  // What the player or a guest does, for the lesson that runs; nothing without one.
  static void Tell(const char* message, const engine::Values& values = {}) {
    if (IsTutorial) Fire(message, values);
  }
};
