/*
 * Opens a page that lists received awards, each with its picture and, above one, its number.
 * ShowAwards() hands the list over in a shared pointer as the page's first argument, and opens
 * nothing for an empty list.
 */
#include "engine/ui.h"
#include "frame/tables/number_format.h"
#include "ui/award.h"
#include "ui/page.h"

namespace {

constexpr size_t kInARow = 4;
constexpr float kRow = 180;

}  // namespace

// What the player has just received.
class UIGetItem final : public Page {
 public:
  void OnStart() override {
    const std::vector<Award>& awards = *Given<std::shared_ptr<std::vector<Award>>>(0);
    // Up to four awards fit into one row.
    if (awards.size() <= kInARow) Named("Items")->Get<engine::Rect>()->SetHeight(kRow);  // in the middle
    List("Content", "UIGetItemGrid", awards, [](const Widgets& row, const Award& award) {
      row.Picture("itemImg", award.picture);
      row.Text("itemNumTxt", award.number > 1 ? Sum(award.number) : "");
    });
    for (const char* button : {"ConfirmBtn", "closeBtn"}) Click(button, [this] { Close(); });
  }
};
ENGINE_COMPONENT(UIGetItem);

void ShowAwards(std::vector<Award> awards) {
  if (!awards.empty()) Page::Open("UIGetItem", {std::make_shared<std::vector<Award>>(std::move(awards))});
}
