#pragma once

#include <map>
#include <string>

#include "server/requests/call.h"

namespace server {

using CardPieces = std::map<std::string, int>;  // by the cards' item ids

// What a box of this kind holds: 1 common, 2 rare, 3 legendary; any other is empty. The card with this id, if any, is
// certainly in it.
CardPieces DrawBox(World& world, int kind, int card = 0);
// Gives them and tells the new totals. Whoever gets a card's first piece owns the card.
void AddPieces(Call& call, const CardPieces& pieces);
// What the player's cards do follows the tables, which may have changed since he raised them.
void RenewCardEffects(const Tables& tables, Player& player);
// Tells what the card is now, and what it does for the resort.
void SendCard(Call& call, const Row& card, const Json& owned);

}  // namespace server
