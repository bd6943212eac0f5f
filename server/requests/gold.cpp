/*
 * Gold comes to a player from a map's chest or from shop packs. Exchange turns a map's cash into
 * gold but puts it in that map's chest, and the player gets it only when the chest is emptied.
 * That happens on his request or, once the map is no longer open, through the pass that runs every
 * second over the players online.
 */
#include <algorithm>

#include "rules/gold_exchange.h"
#include "server/requests/requests.h"

namespace server {
namespace {

int EmptyReserve(Call& call) {
  // Zeroed before it is paid, so the same gold can't be paid out twice.
  const int gold = std::exchange(call.OnMap().chest_gold, 0);
  call.Reward(Money::kGold, gold);
  call.SendMapValues();
  return gold;
}

void TakeReserve(Call& call) {
  if (call.OnMap().chest_gold < 1) throw Refusal("no gold in reserve");
  call.Send(Id::Net_updateGoldIncome, EmptyReserve(call), 0);
}

// All cash that makes whole pieces of gold.
void Exchange(Call& call) {
  Map& map = call.OnMap();
  const int price = call.world.tables["Scene"].Get(map.id).Int("gold_percent");
  // Stands before the checks, so that stars and cash are read after the recount.
  call.world.rules.Recount(map, call.now);
  if (map.stars < kStarsToExchange) throw Refusal("not enough stars");
  const int pieces = GoldFor(map.cash, price);
  if (pieces < 1) throw Refusal("not enough cash");
  // At a price of 300, three pieces take 900 of 1000 cash and leave 100. The cast multiplies as
  // double, where int could overflow, and max keeps rounding from leaving less than zero.
  map.cash = std::max(0.0, Rounded(map.cash - static_cast<double>(pieces) * price));
  map.chest_gold += pieces;
  call.SendMapValues();
}

// A pack of gold from the shop.
void Buy(Call& call) {
  const Row pack = call.world.tables["Shop"].Get(call.request.Text(1));
  if (!pack || pack.Int("num") < 1 || pack.Int("price_Chinese") < 1) throw Refusal("no such pack");
  call.PayDiamonds(pack.Int("price_Chinese"));
  call.SendDiamonds();
  call.Reward(Money::kGold, pack.Int("num"));
}

void PayReservesOfClosedMaps(World& world) {
  const Request none(Id::Net_command);
  for (Player* player : world.online()) {
    Call call(world, *player, none);
    PayClosedReserves(call);
    const std::string news = call.TakeAnswer();
    if (news.empty()) continue;
    world.accounts.Changed(*player);
    world.push(*player, news);
  }
}

constexpr Answer kAnswers[] = {
    {Id::Net_gainChestGold, TakeReserve}, {Id::Net_exchangeGold, Exchange}, {Id::Net_Exchange, Buy}};

}  // namespace

const Feature kGoldReserve{.answers = kAnswers, .every_second = PayReservesOfClosedMaps};

void PayClosedReserves(Call& call) {
  for (auto& [id, map] : call.player.maps) {
    if (map.chest_gold == 0 || IsOpen(call.world, map)) continue;
    call.ActOn(map);
    EmptyReserve(call);
  }
  // The loop leaves the call on the last map it paid; what follows in the same call must act on
  // the player's current one again.
  call.ActOn(call.player.CurrentMap());
}

}  // namespace server
