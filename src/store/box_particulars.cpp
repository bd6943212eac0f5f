/*
 * Shows the name, picture and card numbers of one box, leaves the buy button to CardBox, and
 * closes when Msg_UpdateCard arrives.
 */
#include "store/card_box.h"
#include "ui/page.h"

// What a box of cards holds. Given: its id.
class BoxParticulars final : public Page {
 public:
  void OnStart() override {
    // A local is enough, since the handlers made by Offer keep copies of the box.
    const CardBox box(Given<int>(0));
    Text("Title", box.Name());
    Picture("BoxIcon", box.Picture());
    Text("CardTypeNum_1", "×" + std::to_string(box.Least()));
    Text("CardTypeNum_2", "×" + std::to_string(box.Most()));
    box.Offer(*this, "buyButton");
    On("Msg_UpdateCard", [this](const Values&) { Close(); });
    Click("closeBtn", [this] { Close(); });
  }
};
ENGINE_COMPONENT(BoxParticulars);
