#pragma once

#include <string>

#include "devtools/editor/button_manager.h"
#include "devtools/editor/layout_draft.h"
#include "devtools/editor/layout_scene.h"
#include "engine/names.h"

class DrawMeshMain;
class LayoutEditMode;

// The layout editor: opens a map, answers the buttons of the panels, and keeps the scene, the draft and the files in
// step. Either items and waypoints are arranged, or areas are painted.
class ControlllManager : public Component {
 public:
  inline static Ref<ControlllManager> Instance;

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;

  LayoutDraft draft;
  LayoutScene scene;
  Ref<LayoutEditMode> items;
  Ref<DrawMeshMain> areas;

  void BtnListener(BtnName btnName, CallBack<BtnName> callBack);
  void Changed();                                            // the draft did
  void Say(std::string text) { status_ = std::move(text); }  // below the map
  const std::string& Status() const { return status_; }
  bool DrawsAreas() const { return draws_areas_; }

  std::string inputMapName;  // under which the layout is saved; the game plays those of the maps
  void Save();
  void Load(const std::string& name);  // a saved layout, or drawn areas
  std::vector<std::string> CanBeLoaded() const;

 private:
  void Edit(bool areas);
  void GoThroughSteps(bool (LayoutDraft::*undo_or_redo)());
  void ReadMap();
  void KeepUnsaved();

  std::string map_;  // that is open
  std::string status_;
  bool draws_areas_ = false;
  bool damaged_ = false;   // the saved layout can't be read; it is kept when a new one is saved
  double changed_at_ = 0;  // Time::Real(); 0: what isn't saved is on the disk
};
