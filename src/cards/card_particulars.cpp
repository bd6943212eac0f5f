/*
 * Shows a single card on a page: its face, the pieces for its next step and a line for each gift.
 * The page keeps its own copy in card_. On a card message it reads the card anew by its id,
 * redraws everything and lets Celebrate compare the old state with the new.
 */
#include <algorithm>

#include "cards/card_widgets.h"
#include "frame/tables/localization_manager.h"
#include "ui/page.h"

namespace {

std::string Quality(int star) {
  // Stars 1 to 3 become index 0 to 2. Star 0 is raised to 1 and so gets the first word too.
  static constexpr const char* kWords[] = {"cardExcellent", "cardElite", "cardLegend"};
  return UIText(kWords[std::clamp(star, 1, 3) - 1]);  // a card is found with its first star
}

}  // namespace

// One card with all that it does. Given: the card's id.
class CardParticulars final : public Page {
 public:
  void OnStart() override {
    Fill(Card(Given<std::string>(0)));
    for (const char* change : {"Msg_UpdateCardData", "Msg_updateSingleCardData", "Msg_updateCardTatolData"})
      On(change, [this](const Values&) {
        // This copy must be made before Fill overwrites card_, or Celebrate would compare the card
        // with itself.
        const Card before = card_;
        Fill(Card(card_.id));
        Celebrate(Widgets(Named("Face")), before, card_);
      });
    Click("Preview", [this] { Open("LevelUpView", {card_.id}); });
    Click("closeBtn", [this] { Close(); });
  }

 private:
  void Fill(Card card) {
    card_ = std::move(card);
    ShowCard(Widgets(Named("Face")), card_);
    ShowStep(Widgets(Named("Step")), card_, this);
    Text("name", card_.name);
    Text("quality", Quality(card_.star));
    Tint("quality", StarColor(card_.star));
    Text("hint", card_.about);
    Show("Preview", card_.star > 0 && card_.next != Card::Step::None);
    List("Gifts", "CardGiftLine", card_.gifts, [this](const Widgets& row, const Gift& gift) {
      row.Picture("icon", gift.icon);
      row.Text("hint", gift.caption + "  " + gift.number);
      row.Text("area", gift.areas);
      row.Text("activate", GiftState(card_, gift));
      row.Enable("icon", gift.star <= card_.star);
    });
  }

  Card card_;
};
ENGINE_COMPONENT(CardParticulars);
