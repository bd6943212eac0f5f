#pragma once

#include <map>
#include <optional>
#include <string>

#include "devtools/editor/layout_draft.h"
#include "engine/drawing/camera.h"
#include "engine/names.h"

// The map as the designer sees it: the scenery of the game with its floors, and an object for each thing of a draft.
class LayoutScene {
 public:
  void Build(const std::string& map);     // throws std::runtime_error when the game has no such scene
  void Follow(const LayoutDraft& draft);  // after every change
  void ShowHigher(int id, int levels);    // to look at; the levels follow each other in a ring

  // What lies at a point of the screen: a thing's number, 0 for none; a place on the floor, in metres of the layout.
  int ThingAt(Vec2 screen) const;
  std::optional<Vec3> FloorAt(Vec2 screen) const;
  static Vec3 OnHeight(Vec2 screen, float height);    // the place there, floor or not
  std::optional<float> FloorUnder(Vec3 place) const;  // its height, where there is one

  Ref<Object> ObjectOf(int id) const;
  static Ref<Object> NewItem(int model, Ref<Object> parent);  // an empty one when the model is unknown
  static Ref<Object> NewWaypoint(NPCPointType kind, Ref<Object> parent);
  Ref<Object> Things() const { return things_; }
  int Unknown() const { return unknown_; }  // things whose model nobody knows

 private:
  struct Shown {
    Ref<Object> object{};
    int model = 0;
    std::string place{}, turn{};
    int higher = 0;  // than the level it is shown at
  };
  int ModelOf(const LayoutDraft::Thing& thing, int higher) const;
  void Show(const LayoutDraft::Thing& thing, Shown& shown);

  Ref<Object> things_;
  std::map<int, Shown> shown_;
  int unknown_ = 0;
};
