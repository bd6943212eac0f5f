#pragma once

#include "engine/ui/callbacks.h"
#include "engine/ui/rect.h"

namespace engine {

struct PointerEvent {
  int finger = -1;   // -1 is the mouse
  Vec2 position{0};  // pixels of the window, y up
  Vec2 moved{0};     // since the last event
  float wheel = 0;   // notches
};

// A component that pointer events reach when they hit its widget, or one below that doesn't want them itself. An object
// without a picture is hit anywhere in its rectangle.
class PointerTarget : public Component {
 public:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  virtual bool WantsPress() const { return true; }
  virtual bool WantsDrag() const { return false; }
  virtual bool WantsWheel() const { return false; }
  virtual bool Selectable() const { return false; }  // becomes Pointer::SelectedObject when pressed

  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}   // while held, left the widget
  virtual void OnPointerUp(const PointerEvent&) {}     // also when a drag takes the press away
  virtual void OnPointerClick(const PointerEvent&) {}  // after Up, when released on the widget where it was pressed
  virtual void OnDragStart(const PointerEvent&) {}     // 10 pixels away from the press
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
  virtual void OnWheel(const PointerEvent&) {}
  virtual void OnSelected(bool /*selected*/) {}
  virtual void OnKeys() {}  // every frame while selected
};

}  // namespace engine
