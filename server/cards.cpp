/*
 * Draws what a box of cards holds without touching any player, and adds such pieces to a player's
 * fragments.
 */
#include "server/cards.h"

#include <algorithm>

namespace server {

CardPieces DrawBox(World& world, int kind) {
  constexpr std::size_t kMostKinds = 9;  // as many as the client can turn over
  CardPieces pieces;
  const Row box = world.tables["CardBoxFront"].Get(kind);
  std::vector<Row> cards = world.tables["Card"].Rows();
  if (!box || cards.empty()) return pieces;
  std::shuffle(cards.begin(), cards.end(), world.random);
  const int number = box.Int("card_num");
  // A third as many kinds as pieces, dealt in turn: 10 pieces from enough cards make 3 kinds with
  // 4, 3 and 3. The bound is at least 1, as cards isn't empty here.
  const int kinds = std::clamp(number / 3, 1, static_cast<int>(std::min(cards.size(), kMostKinds)));
  for (int i = 0; i < number; ++i) ++pieces[cards[static_cast<std::size_t>(i % kinds)].Text("itemid")];
  return pieces;
}

void AddPieces(Call& call, const CardPieces& pieces) {
  if (pieces.empty()) return;
  Json totals = Json::object();
  for (const auto& [item, number] : pieces) {
    const int total = call.player.fragments.value(item, 0) + number;
    call.player.fragments[item] = totals[item] = total;
  }
  call.Send("a039", totals);
}

}  // namespace server
