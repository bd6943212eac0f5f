/*
 * Lists the whole collection on a page and redraws it whenever a card message arrives. Fill swaps
 * the new cards into cards_, rebuilds rows_ along with the visible rows and compares each card
 * with its former state for the flourish. OnFrame uses rows_ to find new cards that have come into
 * view, and strikes them off the player's set of arrivals.
 */
#include <map>

#include "cards/card_widgets.h"
#include "engine/assets/settings.h"
#include "engine/json.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/row.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "ui/main_screen/main_button.h"
#include "ui/page.h"
#include "ui/play_effect.h"

namespace {

constexpr float kShineSeconds = 3;

const MainButton kCards("CardButton", {.page = "CardView"});

// Tells the lesson about cards, until it has been learnt or the player has opened a box.
void TellLesson(const char* message) {
  if (!engine::Settings::Has("FreeCardBox") && !engine::Settings::Has("CardTutorial")) Fire(message);
}

}  // namespace

// The player's cards, and those still to be found.
class CardView final : public Page {
 public:
  void OnStart() override {
    Fill();
    for (const auto& [card, row] : rows_) row.Show("New", IsNew(card));
    for (const char* change : {"Msg_UpdateCardData", "Msg_updateSingleCardData", "Msg_updateCardTatolData"})
      On(change, [this](const Values&) { Fill(); });
    Click("closeBtn", [this] { Close(); });
    Click("GetDebris", [this] {
      TellLesson("Msg_TutorialOpenCardShop");
      Close();
      Open("Shop", {"Boxes"});
    });
    TellLesson("Msg_TutorialOpenCardPage");
  }

  // What is new stays so until the player has scrolled to it.
  void OnFrame() override {
    for (const auto& [card, row] : rows_) {
      if (!IsNew(card) || !InView(row.Named("New"))) continue;
      // IsNew has just found the set to be there, so it can be used without another check. Erasing
      // the item makes IsNew false from the next frame on, so the shine plays once and not in
      // every frame.
      Player().Cards->CrutCardData->erase(Item(card));
      PlayEffect("EFF_kapailiuguang", row.Named("Face"), kShineSeconds);
    }
  }

 private:
  static const std::string& Item(const std::string& card) { return Row("Card", card).Text("itemid"); }
  static bool IsNew(const std::string& card) {
    const auto& arrived = Player().Cards->CrutCardData;
    return arrived && arrived->contains(Item(card));
  }
  bool InView(Ref<Object> widget) const {
    const Ref<engine::Rect> view = Named("View")->Get<engine::Rect>();
    // The widget's place goes to the screen and from there into the view's own coordinates, where
    // Area is measured. A single point is tested, so a badge counts as seen even if part of it is
    // still cut off.
    return view->Area().Contains(engine::Canvas::ScreenToLocal(engine::Canvas::ScreenPoint(widget), view));
  }

  void Fill() {
    // The former cards are kept for Celebrate. At the first Fill there are none, so opening the
    // page sets off no flourish.
    const std::vector<Card> before = std::exchange(cards_, Card::All());
    rows_.clear();
    List("Cards", "CardItem", cards_, [&](const Widgets& row, const Card& card) {
      // Taken before the row is entered, the size is the position of this card: 0 for the first
      // row, 1 for the second. It also picks the former state in before, so Card::All() must keep
      // its order and length, and ids must be unique.
      const size_t index = rows_.size();
      rows_.emplace(card.id, row);
      ShowCard(Widgets(row.Named("Face")), card);
      if (!before.empty()) Celebrate(Widgets(row.Named("Face")), before[index], card);
      ShowStep(Widgets(row.Named("Step")), card, this);
      row.Tint("", StarColor(card.star));
      row.Text("name", card.name);
      row.List("Gifts", "CardGift", card.gifts, [&card](const Widgets& line, const Gift& gift) {
        line.Picture("icon", gift.icon);
        line.Picture("areas", gift.areas_icon);
        line.Show("areas", !gift.areas_icon.empty());
        line.Text("num", gift.number);
        line.Enable("", gift.star <= card.star);
      });
      // The id is copied because the click comes long after the card reference of this callback
      // has ended.
      row.Click("", [id = card.id] { Open("CardParticulars", {id}); });
    });
  }

  std::vector<Card> cards_;
  std::map<std::string, Widgets> rows_;  // by card
};
ENGINE_COMPONENT(CardView);
