/*
 * Wires the edit panel to the one ControlllManager. OnStart registers small functions that read
 * the editor, its draft and its chosen items when they are called, so the panel holds no copy of
 * that state. The input field, the file list and the level buttons go the other way and hand what
 * the user does to the manager. The texts and the level controls rest on the same helpers,
 * ChosenOne and Facility.
 */
#include <fmt/format.h>

#include <algorithm>

#include "devtools/editor/controlll_manager.h"
#include "devtools/editor/editor_panel.h"
#include "devtools/editor/layout_edit_mode.h"
#include "devtools/editor/read_resources.h"
#include "engine/ui.h"
#include "frame/tables/localization_manager.h"

using engine::Dropdown;
using engine::InputField;

// The buttons above the map, the line of what happens below it, and what is known of the chosen thing.
class UIEdit final : public EditorPanel {
 public:
  UIEdit() : EditorPanel(BtnType::Btn_edit) {}

  void OnStart() override {
    EditorPanel::OnStart();
    ControlllManager& editor = *ControlllManager::Instance;
    // Filled before the listener is attached, so this first text isn't reported back as typed.
    Named("InputMapName")->Get<InputField>()->SetText(editor.inputMapName);
    Named("InputMapName")->Get<InputField>()->OnChange([](const std::string& name) {
      ControlllManager::Instance->inputMapName = name;
    });
    const Ref<Dropdown> files = Named("Btn_load")->Get<Dropdown>();
    files->AddOptions({UIText("EditorOpen")});
    // A press on the closed list fetches the names anew, so files saved since the last press turn
    // up. While the list is open it stays as it is, because the chosen index is looked up in these
    // same options.
    files->object()->GetOrAdd<engine::PointerEvents>()->OnDown([files](const engine::PointerEvent&) {
      if (files->Open()) return;
      files->ClearOptions();
      files->AddOptions({UIText("EditorOpen")});
      files->AddOptions(ControlllManager::Instance->CanBeLoaded());
    });
    files->OnChange([files](int chosen) {
      // Entry 0 is the caption, not a file. The name is copied before the list goes back to 0, and
      // if that step is reported as a change too, it ends here.
      if (chosen == 0) return;
      const std::string name = files->Options()[chosen];
      files->SetValue(0);
      ControlllManager::Instance->Load(name);
    });
    LiveText("Status", [] { return ControlllManager::Instance->Status(); });
    LiveText("Chosen", [this] { return Describe(); });
    ShowWhile("Unsaved", [] { return ControlllManager::Instance->draft.Changed(); });
    for (const auto& [button, areas] : {std::pair{"Btn_edit", false}, {"Btn_editmap", true}})
      ShowWhile(std::string(button) + "/On", [areas] { return ControlllManager::Instance->DrawsAreas() == areas; });
    EnableWhile("Btn_undo", [] { return ControlllManager::Instance->draft.CanUndo(); });
    EnableWhile("Btn_redo", [] { return ControlllManager::Instance->draft.CanRedo(); });
    for (const char* button : {"Btn_turnLeft", "Btn_turnRight", "Btn_remove"}) EnableWhile(button, AnythingChosen);
    ShowWhile("Thing", [] { return !ControlllManager::Instance->DrawsAreas(); });
    ShowWhile("Level", [] { return Facility() != nullptr; });
    Click("Lower", [] { ControlllManager::Instance->items->ChangeLevel(-1); });
    Click("Higher", [] { ControlllManager::Instance->items->ChangeLevel(1); });
  }

 private:
  // While areas are drawn this is false even if items are still chosen, which keeps turning and
  // removing disabled in that mode.
  static bool AnythingChosen() {
    const ControlllManager& editor = *ControlllManager::Instance;
    return !editor.DrawsAreas() && !editor.items->Chosen().empty();
  }
  // Null for none and for several, and also when the draft doesn't find the chosen one; callers
  // must check.
  static const LayoutDraft::Thing* ChosenOne() {
    const ControlllManager& editor = *ControlllManager::Instance;
    return editor.items->Chosen().size() == 1 ? editor.draft.Find(editor.items->Chosen()[0]) : nullptr;
  }
  static const LayoutDraft::Thing* Facility() {
    const LayoutDraft::Thing* thing = ChosenOne();
    return thing && !thing->waypoint && !thing->table ? thing : nullptr;
  }

  std::string Describe() const {
    const size_t many = ControlllManager::Instance->items->Chosen().size();
    const LayoutDraft::Thing* thing = ChosenOne();
    // The count decides: 0 gives an empty text, 3 gives the text for many with a 3 in it. The
    // format comes from a table, so fmt can only check it at run time.
    if (!thing) return many == 0 ? "" : fmt::format(fmt::runtime(UIText("EditorMany")), many);
    const Vec3 place = thing->Place();
    std::string text = ReadResources::NameOf(*thing) + "\n" + ReadResources::Words(thing->area) +
                       fmt::format("   x {:.2f}  z {:.2f}", place.x, place.z);
    if (Facility()) {
      const int level = thing->entry.ModelLevel;
      // Level 0 picks the text for unbuilt things; fmt ignores the level if that text has no place
      // for it.
      text += "\n" + fmt::format(fmt::runtime(UIText(level ? "EditorLevel" : "EditorUnbuilt")), level);
    }
    return text;
  }
};
ENGINE_COMPONENT(UIEdit);
