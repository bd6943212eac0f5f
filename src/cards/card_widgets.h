#pragma once

#include "cards/card.h"
#include "ui/widgets.h"

// Fills the part "card_face": the card with its level and stars, in the colour of its star.
void ShowCard(const Widgets& face, const Card& card);
// Fills the part "card_step": the pieces there are, and the button that makes the next step of them.
void ShowStep(const Widgets& step, const Card& card, Ref<Component> page);
// The flourish of a card that is better now than it was.
void Celebrate(const Widgets& face, const Card& before, const Card& now);
engine::Color StarColor(int star);
std::string LevelText(int level);
std::string GiftState(const Card& card, const Gift& gift);  // works, or when it will
