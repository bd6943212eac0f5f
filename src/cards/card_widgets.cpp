/*
 * Draws the parts that the card pages have in common and sends the request for a card's next step.
 * ShowCard and ShowStep only copy a card's state into widgets. The button set up by ShowStep leads
 * to Take, which asks for a level or a star but changes no card itself; the pages redraw when the
 * messages about the change arrive.
 */
#include "cards/card_widgets.h"

#include <algorithm>

#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/play_effect.h"

namespace {

void Take(const Card& card, Ref<Component> page) {
  // While either request is awaited a further tap is dropped, before the sound and before anything
  // is sent.
  if (Awaiting(SocketMessage::Net_CardUpgrade) || Awaiting(SocketMessage::Net_CardStage)) return;
  AudioMannager::Instance().PlaySound("card_upgrate");
  const char* request = card.next == Card::Step::Star ? SocketMessage::Net_CardStage : SocketMessage::Net_CardUpgrade;
  Send({request, card.id}, page, [](bool /*granted*/) {});  // pages see the change by its messages
}

}  // namespace

engine::Color StarColor(int star) {
  static const engine::Color kColors[] = {{0.6f, 0.61f, 0.64f, 1},   // not the player's
                                          {0.33f, 0.55f, 0.95f, 1},  // fine
                                          {0.6f, 0.32f, 0.95f, 1},   // elite
                                          {1, 0.68f, 0.05f, 1}};     // legend
  return kColors[std::clamp(star, 0, 3)];
}

std::string LevelText(int level) { return "LV." + std::to_string(level); }

void ShowCard(const Widgets& face, const Card& card) {
  face.Tint("Rim", StarColor(card.star));
  face.Picture("Icon", card.picture);
  face.Text("level", card.star > 0 ? LevelText(card.level) : "");
  // With star 2, Star1 and Star2 are lit and Star3 is dark.
  for (int star = 1; star <= 3; ++star)
    face.Picture("Star" + std::to_string(star), star <= card.star ? "star_on" : "star_off");
}

void ShowStep(const Widgets& step, const Card& card, Ref<Component> page) {
  step.Show("Pieces", card.next != Card::Step::None);
  step.Show("Top", card.next == Card::Step::None);
  // With 15 of 20 pieces the bar gets 0.75. At the last step needed is 0, and the 1 keeps the
  // division from being by zero.
  step.Fill("Pieces", static_cast<float>(card.pieces) / static_cast<float>(std::max(1, card.needed)));
  step.Text("Number", std::to_string(card.pieces) + "/" + std::to_string(card.needed));
  step.Text("LvButton", UIText(card.next == Card::Step::Star ? "Promotion" : "Upgrade"));
  // A card not yet owned gets its button only when its pieces suffice: at 5/10 there is none, at
  // 10/10 it appears. An owned card keeps the button, greyed until Ready.
  step.Show("LvButton", card.next != Card::Step::None && (card.star > 0 || card.Ready()));
  step.Enable("LvButton", card.Ready());
  step.Click("LvButton", [card, page] { Take(card, page); });
}

void Celebrate(const Widgets& face, const Card& before, const Card& now) {
  // A first star, from 0 to 1, is no promotion and falls through to the level check. When star and
  // level rise together, only the promotion is played.
  if (now.star > before.star && before.star > 0)
    PlayEffect("EFF_kapaijinji", face.Named("Icon"), 1);
  else if (now.level > before.level)
    PlayEffect("EFF_kapaishengji", face.Named("Icon"), 1);
}

std::string GiftState(const Card& card, const Gift& gift) {
  if (gift.star <= card.star) return UIText("cardActivated");
  // The last text is left for first-star gifts of a card that the player hasn't got.
  return UIText(gift.star == 2 ? "cardunEMlocked" : gift.star == 3 ? "cardunLMlocked" : "cardInactivated");
}
