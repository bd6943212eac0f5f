#pragma once

#include "engine/names.h"
#include "engine/ui/area.h"

// The one finger over all pages. It stays beside what it points at, wherever that goes, and leaves with it.
class Finger final : public Component {
 public:
  static Ref<Finger> Shown();  // empty while it points at nothing

  void PointAt(Ref<Object> target);  // a widget, or a thing in the scene
  void HideByTap() { hides_from_ = Time::Now() + kSettled; }
  void Leave();
  Ref<Object> Target() const { return target_; }

  void OnCreate() override;
  void OnLateFrame() override;

 private:
  static constexpr float kSettled = 0.3f;  // seconds; a tap that comes sooner was meant for something else
  static constexpr float kLook = 0.1f;     // seconds between two looks, each of which is one at every widget

  engine::Area Aim() const;  // in units of the canvas
  void Place(const engine::Area& aim);

  Ref<Object> target_;
  double hides_from_ = 0;  // Time::Now() from which a tap hides it; 0: none does
  double looks_at_ = 0;    // Time::Real() at which it looks again for a page over its target
  bool covered_ = false;
};

// What everybody may do with it, on the first map. One thing at a time is pointed at.
struct Pointing {
  // At a widget, or from above at something in the scene, which the camera looks at. With `autoHide` the next tap ends
  // it.
  static void ShowFinger(Ref<Object> uiItem, bool autoHide = true);
  static void ShowFingerOnModel(Ref<Object> model);
  static void HideFinger();
  static bool IsShowingFinger();
};
