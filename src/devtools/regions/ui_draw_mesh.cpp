/*
 * Lists the areas with their colours and cell counts, and edits the priority of the chosen one. No
 * event tells the panel about changes: OnFrame sums up the draft in a string and refills the list
 * when that differs from the last one. Clicks and typed values go to DrawMeshMain or straight to
 * the draft, and their effect comes back on a later look at the draft.
 */
#include "devtools/editor/camera_action.h"
#include "devtools/editor/controlll_manager.h"
#include "devtools/editor/editor_panel.h"
#include "devtools/editor/read_resources.h"
#include "devtools/regions/draw_mesh_main.h"
#include "engine/ui.h"
#include "frame/tables/extension_string.h"
#include "world/models/model_manager.h"

using engine::InputField;

// The areas in their colours: a press chooses the one that is painted.
class UIDrawMesh final : public EditorPanel {
 public:
  UIDrawMesh() : EditorPanel(BtnType::Btn_drawMesh) {}

  void OnStart() override {
    EditorPanel::OnStart();
    Named("AddRegionInput")->Get<InputField>()->OnChange([](const std::string& name) { Tool().newName = name; });
    Named("RegionRankInput")->Get<InputField>()->OnChange([](const std::string& text) {
      const RegionSaveInfo* area = Draft().Area(Tool().saveName);
      // Without a chosen area there is nothing to set. An unchanged number ends here too, so the
      // SetText in OnFrame can't start a change of the draft.
      if (!area || area->RegionLevel == ToInt(text)) return;
      Draft().Begin();
      Draft().SetPriority(Tool().saveName, ToInt(text));
      ControlllManager::Instance->Changed();
    });
  }

  // Follows what is painted, chosen and taken back.
  void OnFrame() override {
    const RegionSaveInfo* area = Draft().Area(Tool().saveName);
    std::string state = Tool().saveName;
    // With "bar" chosen and three areas this reads like "bar 12 0 7". The priority isn't part of
    // it, so typing one doesn't make OnFrame overwrite the field.
    for (const RegionSaveInfo& one : Draft().Areas()) state += fmt::format(" {}", one.AreaMeshData.size());
    // Stores the new text and compares the old one. The starting "-" differs from an empty choice,
    // so the first frame fills the list even without areas.
    if (std::exchange(state_, state) == state) return;
    Named("RegionRankInput")->Get<InputField>()->SetText(area ? std::to_string(area->RegionLevel) : "");
    int index = 0;
    List("Areas", "LayoutArea", Draft().Areas(), [&](const Widgets& row, const RegionSaveInfo& one) {
      row.Tint("Color", DrawMeshMain::CreateColor(index++));
      row.Text("Name", ReadResources::Words(one.RegionName));
      row.Text("Cells", one.AreaMeshData.empty() ? "" : std::to_string(one.AreaMeshData.size()));
      row.Show("Lock", one.Look);
      row.Show("On", one.RegionName == Tool().saveName);
      // The name is copied, since the area it comes from may change or go before the click.
      row.Click("", [name = one.RegionName] {
        Tool().Choose(name);
        // The static function below, not the Show of Widgets that the rows use above.
        Show(name);
      });
    });
  }

 private:
  // In the middle of the picture.
  static void Show(const std::string& area) {
    const std::vector<AreaMeshData>& cells = Draft().Area(area)->AreaMeshData;
    if (cells.empty()) return;
    const AreaMeshData &low = cells.front(), &high = cells.back();
    // Halfway between the first and last cell in the list, not the centre of all: (2, 3) and (5,
    // 9) give x 3.5 and z 6. Dividing as float keeps the half.
    const Vec3 middle(static_cast<float>(low.x + high.x) / 2, low.y, static_cast<float>(low.z + high.z) / 2);
    Find("Main Camera")->Get<CameraAction>()->LookAt(middle - ModelManager::GetMapShiftPos());
  }
  static DrawMeshMain& Tool() { return *ControlllManager::Instance->areas; }
  static LayoutDraft& Draft() { return ControlllManager::Instance->draft; }

  std::string state_ = "-";
};
ENGINE_COMPONENT(UIDrawMesh);
