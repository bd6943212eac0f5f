#pragma once

#include <vector>

#include "engine/object.h"

namespace engine {

// What the pointer meets in the interface.
struct Pointer {
  // Whether the mouse or first finger is on a widget that takes taps: as it was when this frame began, so a page that
  // its own tap has closed still counts. Ask before taking a tap on the scene.
  static bool OverInterface();
  static bool OverInterface(int finger);
  // Every widget at this point that takes taps, the foremost first.
  static std::vector<Ref<Object>> HitAll(Vec2 screen);

  // The control pressed last; a press elsewhere ends that. Typed text goes there.
  static Ref<Object> SelectedObject();
  static void Select(Ref<Object> object);
};

}  // namespace engine
