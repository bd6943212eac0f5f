#include "ui/award.h"
#include "ui/page.h"

// What the player has just received.
class UIGetItem final : public Page {
 public:
  void OnStart() override {
    List("Content", "UIGetItemGrid", *Given<std::shared_ptr<std::vector<Award>>>(0),
         [](const Widgets& row, const Award& award) {
           row.Picture("itemImg", award.picture);
           row.Text("itemNumTxt", award.number > 1 ? std::to_string(award.number) : "");
         });
    Click("ConfirmBtn", [this] { Close(); });
  }
};
ENGINE_COMPONENT(UIGetItem);

void ShowAwards(std::vector<Award> awards) {
  if (!awards.empty()) Page::Open("UIGetItem", {std::make_shared<std::vector<Award>>(std::move(awards))});
}
