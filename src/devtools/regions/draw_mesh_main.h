#pragma once

#include <string>
#include <vector>

#include "devtools/regions/save_mesh_data.h"
#include "engine/names.h"

// Paints the areas of the map as cells of a metre on its floors: a drag fills a rectangle for the chosen area, with
// Ctrl it clears one.
class DrawMeshMain : public Component {
 public:
  void OnEnable() override { SelectMeshsRender(); }
  void OnFrame() override;

  std::string saveName;  // the chosen area; empty: none
  std::string newName;   // typed, for AddRegion

  void SelectMeshsRender();            // shows the areas anew
  void LetGo() { painting_ = false; }  // of the rectangle, as it is
  void AddRegion();
  void Clear();  // the chosen one loses its cells
  void CancelSelect() { Choose(""); }
  void Choose(const std::string& area);  // and tells what stands there
  void SaveRegion();  // all drawn areas go into a file of their own, which other layouts can take over
  void TakeOver(const SaveMeshData& drawn);

  static Color CreateColor(int index);  // of the area at that place in the layout

 private:
  struct Cell {
    int x = 0, z = 0;
    int height = 0;
  };
  bool CellAt(Vec2 screen, Cell& cell) const;
  void Press();
  void Fill(const Cell& to);
  void CreatMovePoint();

  SaveMeshData taken_;  // layouts don't hold all of it
  std::vector<Ref<Object>> shown_;
  bool painting_ = false, clears_ = false;
  Cell from_{}, last_{};              // of the rectangle
  std::vector<AreaMeshData> before_;  // the area's cells, without it
};
