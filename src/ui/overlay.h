#pragma once

#include "engine/names.h"
#include "engine/ui/area.h"

// What lies over all pages and below message boxes: the Spotlight, the Finger on it and the guide's Speech. It is made
// when one of them is first needed in a scene. Their objects are hidden until then.
Ref<Object> TutorialOverlay();  // empty in a scene without an interface

// The page that lies over the middle of a widget and that it is no part of; empty when it can be touched.
Ref<Object> PageOver(Ref<Object> widget);
bool InSight(Ref<Object> target);  // shown, and no such page is there
// In units, from the middle of the screen.
engine::Area AreaInOverlay(Ref<Object> widget);
Vec2 PointInOverlay(Vec3 in_scene);

template <class T>
Ref<T> InOverlay() {
  const Ref<Object> overlay = TutorialOverlay();
  return overlay ? overlay->GetInChildren<T>(true) : nullptr;
}
