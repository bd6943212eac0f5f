#include "scene/departed_staff.h"

#include <algorithm>
#include <map>

#include "engine/json.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "ui/page.h"
#include "ui/page_frame.h"

namespace {

constexpr int kInARow = 7, kRows = 3;
constexpr float kEmptyRow = 124;  // units of the notice

}  // namespace

int ListDeparted(const Widgets& page, const std::vector<std::pair<std::string, int>>& departed) {
  page.List("Departed", "departedStaff", departed, [](const Widgets& row, const auto& left) {
    row.Picture("ico", Row("SceneArea", left.first).Text("staff_icon"));
    row.Text("number", "×" + std::to_string(left.second));
  });
  return std::max(0, kRows - (static_cast<int>(departed.size()) + kInARow - 1) / kInARow);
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
      const int free_rows = ListDeparted(*this, {departed_.begin(), departed_.end()});
      Get<PageFrame>()->Shorten(kEmptyRow * static_cast<float>(free_rows));
    });
  }
  void OnStart() override {
    Click("", [this] { Close(); });
  }

 private:
  std::map<std::string, int> departed_;  // by area
};
ENGINE_COMPONENT(OnlineDepartureInterface);
