#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "ui/finger.h"

// The lessons of a map scene. The first one begins by itself for a new player, the later ones when others tell that
// their moment has come.
class TutorialManager : public Component, public MsgListener, public Lessons, public Pointing {
 public:
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  // A later lesson, so many seconds from now: about the page that is open, or about the map. `learnt` is the setting
  // that keeps it from coming again, made at its end: who closes the game before is taught at the next start.
  void Begin(std::string step, float seconds, std::string learnt = "");
  Task BeginOnMap(std::string step, float seconds, std::string learnt);
  Task TeachFirst();
  Task TeachLater(std::string step, float seconds, std::string learnt);
  Task PointAtCards();
  static void Finish();   // the first lesson
  static void Finish2();  // a later one
  static void Clear();

  TaskId lesson_, oxygen_, hostess_, cards_;  // all but the first wait for their moment
  bool follows_ = false;                      // the camera goes with a bus until the next tap
};
