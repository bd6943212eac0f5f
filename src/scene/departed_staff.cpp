#include "scene/departed_staff.h"

#include "engine/json.h"
#include "frame/tables/excel_data_helper.h"
#include "net/json_text.h"
#include "ui/page.h"

void ListDeparted(const Widgets& page, const std::vector<std::pair<std::string, int>>& departed) {
  page.List("Departed", "departedStaff", departed, [](const Widgets& row, const auto& left) {
    row.Picture("ico", ExcelDataHelper::Instance().GetValue("SceneArea", left.first, "staff_icon"));
    row.Text("number", "×" + std::to_string(left.second));
  });
}

// Tells during the game who left. A tap anywhere closes it.
class OnlineDepartureInterface final : public Page {
 public:
  void OnStart() override {
    std::vector<std::pair<std::string, int>> departed;
    const engine::Json list = Given<engine::Json>(0);
    for (const auto& [region, number] : list.items()) departed.emplace_back(region, JsonText::Int(number));
    ListDeparted(*this, departed);
    Click("", [this] { Close(); });
  }
};
ENGINE_COMPONENT(OnlineDepartureInterface);
