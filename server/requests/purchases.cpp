#include "server/requests/purchases.h"

#include <algorithm>

#include "rules/player_value.h"
#include "server/requests/card_boxes.h"
#include "server/requests/requests.h"

namespace server {
namespace {

constexpr int kAgainAndAgain = 0;  // "type" of packs of diamonds; all others are bought once

// A list among the player's gifts.
Json& Owned(Call& call, const char* record, const char* type) {
  Json& owned = call.player.gifts[record];
  if (owned.is_null()) owned = {{"T", type}, {"h", Json::array()}};
  return owned;
}

void Own(Call& call, const char* record, const char* type, const Json& thing) {
  Json& owned = Owned(call, record, type);
  if (std::ranges::count(owned["h"], thing) == 0) owned["h"].push_back(thing);
  call.Send(Id::Net_updateGiftData, "0", owned);
}

// What the platform of a phone reports: [package, product, token], or four fields with the product as the third.
template <std::size_t kProduct>
void Report(Call& call) {
  GrantPack(call, call.world.tables["RechargeGoogle"].Find({{"productId", call.request.Text(kProduct)}}));
}

constexpr Answer kAnswers[] = {{Id::Net_purchase, Report<2>}, {Id::Net_purchaseOfFour, Report<3>}};

}  // namespace

void GrantManager(Call& call, int manager) {
  if (manager > 0) Own(call, "managers", gift_type::kManagers, manager);
}

void GrantPack(Call& call, const Row& pack) {
  if (!call.world.till && !call.world.cheats) throw Refusal("no purchases here");
  if (!pack) throw Refusal("no such pack");
  if (pack.Int("type") != kAgainAndAgain &&
      std::ranges::count(Owned(call, "packs", gift_type::kPacks)["h"], Json(pack.Id())) > 0)
    throw Refusal("bought already");
  Own(call, "packs", gift_type::kPacks, pack.Id());
  GrantManager(call, pack.Int("manager"));
  call.Reward(Money::kDiamonds, pack.Int("num") + pack.Int("zuan"));
  if (pack.Int("gold") > 0) call.Reward(Money::kGold, pack.Int("gold"));
  const CardPieces cards = DrawBox(call.world, pack.Int("box"));
  AddPieces(call, cards);
  if (!cards.empty()) call.Send(Id::Net_updateOpenData, Json(cards));
}

const Feature kPurchases{.answers = kAnswers};

}  // namespace server
