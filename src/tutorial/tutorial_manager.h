#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"

// The lessons of a map scene, and the pointing finger that other pages use too, on the first map only. The first lesson
// begins by itself for a new player, the later ones when others tell that their moment has come.
class TutorialManager : public Component, public MsgListener, public Lessons {
 public:
  // Points at a widget, or from above at something in the scene, which the camera looks at. With `autoHide` the next
  // tap ends it. One finger at a time; it ends with what it points at.
  static void ShowFinger(Ref<Object> uiItem, bool autoHide = true);
  static void ShowFingerOnModel(Ref<Object> model);
  static void HideFinger();
  static bool IsShowingFinger();

  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  // A later lesson, so many seconds from now. `in_scene`: not about the page that may be open.
  void Begin(const char* step, float seconds, bool in_scene = false);
  Task TeachFirst();
  Task TeachLater(std::string step, float seconds, bool in_scene);
  Task PointAtCards();
  static void Finish();   // the first lesson
  static void Finish2();  // a later one
  static void Clear();

  TaskId lesson_;
  bool follows_ = false;  // the camera goes with a bus until the next tap
};
