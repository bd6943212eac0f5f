/*
 * Opens card boxes and spends the pieces found in them on the player's cards. Pieces raise a
 * card's level up to the last one its star allows, and then its star, which opens further levels.
 * A box is paid for, or taken as one of the day's free ones, before its contents are drawn.
 * Refusals are thrown before the payment or the card changes.
 */
#include <algorithm>
#include <limits>

#include "rules/player_value.h"
#include "server/requests/card_boxes.h"
#include "server/requests/requests.h"

namespace server {
namespace {

constexpr int kCommon = 1;

// The numbers of one card at its present level and star.
struct Step {
  int pieces = 0;        // to the next level
  int last_level = 0;    // of this star
  int star_pieces = -1;  // to the next star; -1 = there is none
};

Step StepOf(const Tables& tables, const Row& card, const Json& owned) {
  const auto row = [&](const char* table, const char* column, int value) {
    // The same name is used twice: in the card's row it holds the group to look in, and in the
    // table it is the column compared with the value.
    return tables[table].Find({{"group", card.Text(column)}, {column, std::to_string(value)}});
  };
  const Row star = row("CardStar", "star", owned.at("s"));
  return {row("CardLevel", "level", owned.at("l")).Int("count"), star.Int("lvmax"), star.Int("count")};
}

// Refers to the entry in the player's own list, so changes reach him even through a const Card. It
// must not be used after cards are added to that list.
struct Card {
  Row row;
  Json& owned;
};

Card OwnCard(Call& call) {
  const Row row = call.world.tables["Card"].Get(call.request.Text(1));
  for (Json& owned : call.player.cards)
    if (row && owned.at("i") == row.Id()) return {row, owned};
  throw Refusal("no such card");
}

void Spend(Call& call, const Card& card, int pieces) {
  const std::string& item = card.row.Text("itemid");
  const int held = call.player.fragments.value(item, 0);
  // The lower bound also stops a promotion past the last star, whose -1 pieces would otherwise add
  // to the stock.
  if (pieces < 1 || held < pieces) throw Refusal("not enough cards");
  call.player.fragments[item] = held - pieces;
  call.Send(Id::Net_updateSingleCardData, item, held - pieces);
}

void LevelUp(Call& call) {
  const Card card = OwnCard(call);
  const Step step = StepOf(call.world.tables, card.row, card.owned);
  if (card.owned.at("l") >= step.last_level) throw Refusal("last level of this star");
  Spend(call, card, step.pieces);
  card.owned["l"] = card.owned.at("l").get<int>() + 1;
  SendCard(call, card.row, card.owned);
}

void Promote(Call& call) {
  const Card card = OwnCard(call);
  const Step step = StepOf(call.world.tables, card.row, card.owned);
  // The reverse of the check in LevelUp: with a last level of 10, level 10 can be promoted but not
  // raised. The level itself is kept when the star rises.
  if (card.owned.at("l") < step.last_level) throw Refusal("level too low");
  Spend(call, card, step.star_pieces);
  card.owned["s"] = card.owned.at("s").get<int>() + 1;
  SendCard(call, card.row, card.owned);
}

// The common box is free some times a day; how often stands in a record of the gifts.
void OpenFree(Call& call) {
  Json& record = call.player.gifts["box"];
  if (record.is_null()) record = {{"T", gift_type::kCardBoxes}, {"c", {{"1", 0}}}, {"t", 0}};
  const bool today = SameDay(record.at("t"), call.now);
  // A record from another day counts as 0 used. With two free boxes a day the count goes to 1,
  // then 2, and the third request is refused.
  const int used = today ? record.at("c").at("1").get<int>() : 0;
  if (used >= call.world.tables["CardBox"].Get(kCommon).Int("free_count")) throw Refusal("no more free boxes today");
  record["c"]["1"] = used + 1;
  record["t"] = call.now;
  call.Send(Id::Net_updateGiftData, "0", record);
}

void OpenBox(Call& call) {
  const bool free = call.Number(1, 0, 1) == 1;
  const int kind = call.Number(2, 1, free ? kCommon : std::numeric_limits<int>::max());
  const Row box = call.world.tables["CardBox"].Get(kind);
  if (!box) throw Refusal("no such box");
  // Has to be read before OpenFree, which creates the record whose absence marks the first free
  // box.
  const bool first = free && !call.player.gifts.contains("box");
  if (free) {
    OpenFree(call);
  } else if (box.Int("zuan") > 0) {
    call.PayDiamonds(box.Int("zuan"));
    call.SendDiamonds();
  } else {
    call.PayGold(box.Int("gold"));
    call.SendGold();
  }
  // Only that first free box is sure to hold the card named in the table; 0 asks for none.
  const CardPieces pieces = DrawBox(call.world, kind, first ? box.Int("first_card") : 0);
  AddPieces(call, pieces);
  call.Send(Id::Net_updateOpenData, Json(pieces));
}

constexpr Answer kAnswers[] = {
    {Id::Net_buyCardBox, OpenBox}, {Id::Net_CardUpgrade, LevelUp}, {Id::Net_CardStage, Promote}};

}  // namespace

const Feature kCards{.answers = kAnswers};

}  // namespace server
