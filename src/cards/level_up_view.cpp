#include <algorithm>

#include "cards/card_widgets.h"
#include "ui/page.h"

// What the next step will make of a card: a level more, or a star with another gift. Given: the card's id.
class LevelUpView final : public Page {
 public:
  void OnStart() override {
    const Card now(Given<std::string>(0)), then = now.AfterStep();
    ShowCard(Widgets(Named("Now")), now);
    ShowCard(Widgets(Named("Then")), then);
    List("Gifts", "CardGiftLine", then.gifts, [&](const Widgets& row, const Gift& gift) {
      const auto before = std::ranges::find(now.gifts, gift.star, &Gift::star);
      const bool grows = gift.star <= now.star && before->number != gift.number;
      row.Picture("icon", gift.icon);
      row.Text("hint", gift.caption);
      row.Text("area", gift.areas);
      row.Text("activate",
               gift.star > then.star ? GiftState(then, gift) : (grows ? before->number + " → " : "") + gift.number);
      row.Enable("icon", gift.star <= then.star);
    });
    Click("closeBtn", [this] { Close(); });
    On("Msg_UpdateCardData", [this](const Values&) { Close(); });  // the step is taken
  }
};
ENGINE_COMPONENT(LevelUpView);
