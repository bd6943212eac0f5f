/*
 * Draws the contents of card boxes, adds the pieces to the player's stock, and works out what his
 * cards do. Adding pieces also creates a card he didn't have and tells its effects. Those effects
 * are stored with the player and calculated from the tables, so they can be renewed at any time
 * from a card's level and star.
 */
#include "server/requests/card_boxes.h"

#include <algorithm>

namespace server {
namespace {

// A card has an effect for each of its stars, numbered by card and star; the level decides how strong it is.
Json EffectsOf(const Tables& tables, const Row& card, const Json& owned) {
  Json effects = Json::object();
  for (int star = 1; star <= owned.at("s").get<int>(); ++star) {
    const Row effect = tables["CardEffect"].Find({{"group", card.Text("effect")}, {"star", std::to_string(star)}});
    const Row value = tables["CardValue"].Find(
        {{"group", effect.Text("value_list")}, {"level", std::to_string(owned.at("l").get<int>())}});
    // Card 12 at star 2 gives the keys "121" and "122", both at the card's one level. A star
    // without a value in the tables is left out.
    if (value) effects[card.Id() + std::to_string(star)] = value.Int("number");
  }
  return effects;
}

}  // namespace

CardPieces DrawBox(World& world, int kind, int card) {
  constexpr std::size_t kMostKinds = 9;  // as many as the client can turn over
  CardPieces pieces;
  const Row box = world.tables["CardBoxFront"].Get(kind);
  std::vector<Row> cards = world.tables["Card"].Rows();
  // An empty list must end here, as the clamp below needs an upper bound of at least 1.
  if (!box || cards.empty()) return pieces;
  std::shuffle(cards.begin(), cards.end(), world.random);
  // Brings the wanted card to the front, where the first piece is dealt. When no row matches, the
  // shuffled order stands.
  std::ranges::partition(cards, [card](const Row& row) { return row.Int("id") == card; });
  const int least = box.Int("card_num"), most = std::max(least, box.Int("pro_num"));
  const int number = std::uniform_int_distribution(least, most)(world.random);
  // About three pieces for each kind: 20 pieces make 6 kinds, dealt in turn, so the first two get
  // 4 and the other four get 3.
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
  call.Send(Id::Net_updateCardTatolData, totals);
  for (const auto& [item, number] : pieces) {
    const Row card = call.world.tables["Card"].Find({{"itemid", item}});
    Json& cards = call.player.cards;
    if (!card || std::any_of(cards.begin(), cards.end(), [&](const Json& own) { return own.at("i") == card.Id(); }))
      continue;
    // A new card starts at level 1 and star 1. The pieces that brought it stay in the stock for
    // later levels.
    cards.push_back({{"i", card.Id()}, {"l", 1}, {"s", 1}});
    SendCard(call, card, cards.back());
  }
}

void RenewCardEffects(const Tables& tables, Player& player) {
  // Overwrites the effects of the cards still in the tables; entries that aren't calculated again
  // stay as they were.
  for (const Json& owned : player.cards)
    if (const Row card = tables["Card"].Get(owned.at("i").get<std::string>()))
      player.card_effects.update(EffectsOf(tables, card, owned));
}

void SendCard(Call& call, const Row& card, const Json& owned) {
  call.Send(Id::Net_updateCardData, owned);
  const Json effects = EffectsOf(call.world.tables, card, owned);
  call.player.card_effects.update(effects);
  for (const auto& [id, number] : effects.items()) call.Send(Id::Net_updateCardValueData, id, number);
}

}  // namespace server
