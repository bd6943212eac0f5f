/*
 * Shows the models as folders or as search results and passes the pressed one to LayoutEditMode.
 * Both views fill their rows with FillModel, so a press does the same in either. The set of open
 * folders is the only state: a click changes it, and ShowFloders then builds the whole list from
 * it.
 */
#include <set>

#include "devtools/editor/controlll_manager.h"
#include "devtools/editor/layout_edit_mode.h"
#include "devtools/editor/read_resources.h"
#include "engine/ui.h"
#include "ui/sprites.h"
#include "ui/widgets.h"

// The models to choose from, in folders that open; who types sees what fits. A press on one hands it to the pointer.
class UIGeneralFloder final : public Component, public Widgets {
 public:
  void OnStart() override {
    SetRoot(object());
    Named("InputID")->Get<engine::InputField>()->OnChange([this](const std::string& text) { Search(text); });
    ShowFloders();
  }

 private:
  using Model = ReadResources::Model;

  // Leaves the open folders alone, so emptying the field brings the list back as it was.
  void Search(const std::string& text) {
    Show("Floders", text.empty());
    Show("Found", !text.empty());
    if (!text.empty()) List("Found", "LayoutModel", ReadResources::Find(text), FillModel);
  }

  void ShowFloders() {
    List("Floders", "LayoutFloder", ReadResources::ReadGeneralFloder(),
         [this](const Widgets& row, const std::string& floder) {
           const bool unfold = unfolded_.contains(floder);
           row.Text("Btn_floder", (unfold ? "-  " : "+  ") + ReadResources::Words(floder));
           row.Click("Btn_floder", [this, floder] {
             // erase answers 0 if the folder wasn't open, so one line does both: an open folder
             // closes, a closed one opens.
             if (!unfolded_.erase(floder)) unfolded_.insert(floder);
             ShowFloders();
           });
           // A closed folder gets an empty list, which takes away the rows it had, and its models
           // aren't read.
           row.List("Models", "LayoutModel", unfold ? ReadResources::ReadFiles(floder) : std::vector<Model>(),
                    FillModel);
         });
  }

  static void FillModel(const Widgets& row, const Model& model) {
    row.Text("Name", model.name);
    row.Text("Id", model.item ? std::to_string(model.item) : "");
    const auto icon = FindSprite(model.icon);
    row.Show("Icon", icon != nullptr);
    row.Picture("Icon", icon);
    const auto events = row.Named("")->GetOrAdd<engine::PointerEvents>();
    // Drops the handler of an earlier fill, so that a press carries only the model now shown.
    events->Clear();
    events->OnDown([model](const engine::PointerEvent&) {
      LayoutEditMode& items = *ControlllManager::Instance->items;
      // Item 0 marks a waypoint, which is carried by its kind; FillModel leaves its id blank for
      // the same reason.
      model.item ? items.CarryItem(model.item) : items.CarryWaypoint(model.kind);
    });
  }

  std::set<std::string> unfolded_;
};
ENGINE_COMPONENT(UIGeneralFloder);
