#pragma once

#include "engine/names.h"
#include "frame/buses/msg_dispatcher.h"

// The guided lessons of a map scene, and the pointing finger that other pages use too, on the first map only.
class TutorialManager : public Component {
 public:
  inline static bool EnableTutorial = false;    // the guided lesson may start at all
  inline static bool IsTutorial = false;        // a lesson is running
  inline static bool IsSecondTutorial = false;  // one of the later ones

  static bool FirstLesson() { return IsTutorial && !IsSecondTutorial; }
  // What the player or a guest does, for the lesson that runs; nothing without one.
  static void Tell(const char* message, const Values& values = {}) {
    if (IsTutorial) Fire(message, values);
  }

  // Points at a widget, or from above at something in the scene, which the camera looks at. With `autoHide` the next
  // tap ends it. One finger at a time; it ends with what it points at.
  static void ShowFinger(Ref<Object> uiItem, bool autoHide = true);
  static void ShowFingerOnModel(Ref<Object> model);
  static void HideFinger();
  static bool IsShowingFinger();
};
