#pragma once

#include <map>
#include <string>
#include <vector>

#include "devtools/editor/layout_draft.h"
#include "devtools/editor/layout_scene.h"
#include "engine/names.h"

class ControlllManager;

// Items and waypoints under the mouse: choose, drag, copy, turn, nudge, delete, and put down new ones.
class LayoutEditMode : public Component {
 public:
  void OnFrame() override { CheckOperate(); }
  void OnDisable() override { PutAway(); }

  void CheckOperate();
  void LetGo() { pressed_ = dragging_ = false; }  // of what is dragged, where it is
  static bool Typing();                           // into a field: keys mean letters
  // What the browser hands out follows the pointer until it is put down on the floor.
  void CarryItem(int item);  // a row of "SceneAreaFacilityLevel"
  void CarryWaypoint(NPCPointType kind);

  const std::vector<int>& Chosen() const { return chosen_; }
  void Choose(std::vector<int> things);
  void FollowDraft();  // marks what is chosen, and forgets what is gone

  void Turn(float degrees);
  void Delete();
  void ChangeLevel(int by);

 private:
  struct Carried {
    int item = 0;
    NPCPointType kind = NPCPointType::Null;
    Ref<Object> object;
  };
  void Carry(Carried carried);
  void PutAway();
  void FollowPointer();
  void PutDown();
  void Press();
  void Drag();
  void Keys();
  void Nudge();
  void ShowTips(bool shown);
  void MoveBy(Vec3 way);
  void RememberPlaces();
  ControlllManager& Editor() const;

  std::vector<int> chosen_;
  std::vector<Ref<Object>> tips_;  // markers of the game, to see where they will stand
  Carried carried_;
  bool pressed_ = false, dragging_ = false;
  int pressed_on_ = 0;
  Vec2 pressed_at_{0};
  Vec3 grabbed_{0};              // the place on the floor below the pointer
  std::map<int, Vec3> places_;   // of what is moved, before
  std::map<int, float> raised_;  // above the floor there
};
