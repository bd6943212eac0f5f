#include "scene/departed_staff.h"

#include <map>

#include "engine/json.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "ui/page.h"

void ListDeparted(const Widgets& page, const std::vector<std::pair<std::string, int>>& departed) {
  page.List("Departed", "departedStaff", departed, [](const Widgets& row, const auto& left) {
    row.Picture("ico", Row("SceneArea", left.first).Text("staff_icon"));
    row.Text("number", "×" + std::to_string(left.second));
  });
}

// Tells during the game who left. A tap anywhere closes it.
class OnlineDepartureInterface final : public Page {
 public:
  // Each area reports for itself. The message that opens the page reaches it too, and so do those that follow.
  void OnCreate() override {
    Page::OnCreate();
    On("Msg_autoDismissal", [this](const Values& args) {
      if (args.empty()) return;
      const auto left = args.at(0).As<engine::Json>();
      for (const auto& [region, number] : left.items()) departed_[region] += JsonText::Int(number);
      ListDeparted(*this, {departed_.begin(), departed_.end()});
    });
  }
  void OnStart() override {
    Click("", [this] { Close(); });
  }

 private:
  std::map<std::string, int> departed_;  // by area
};
ENGINE_COMPONENT(OnlineDepartureInterface);
