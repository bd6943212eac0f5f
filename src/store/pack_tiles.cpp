/*
 * Fills the lists of diamond and gold packs from table rows, both with the same kind of tile. A
 * diamond pack is bought through Pack::Buy; a gold pack costs diamonds, so its button sends an
 * exchange request, and the gold flies from the picture once that is granted.
 */
#include "store/pack_tiles.h"

#include "engine/ui.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/offers.h"
#include "ui/page.h"
#include "ui/platform/ad_manager.h"
#include "ui/platform/pack.h"

namespace {

void BuyGold(const Row& pack, Ref<Object> tile) {
  // A second tap while the exchange is unanswered does nothing, so one wish isn't sent twice.
  if (Awaiting(SocketMessage::Net_Exchange)) return;
  const Ref<engine::Component> owner = tile->GetInChildren<engine::Button>(true);
  Send({SocketMessage::Net_Exchange, pack.Id()}, owner, [tile](bool granted) {
    if (granted) FlyReward(Money::Gold, tile);
  });
  constexpr const char* kEvents[] = {"Gem680Gold_Buy_Finish",  "Gem1880Gold_Buy_Finish", "Gem3880Gold_Buy_Finish",
                                     "Gem6880Gold_Buy_Finish", "Gem9980Gold_Buy_Finish", "Gem16880Gold_Buy_Finish"};
  // Ids count from 1, the array from 0: id 3 reports "Gem3880Gold_Buy_Finish". Ids outside 1 to 6
  // report nothing.
  if (const int id = pack.Int("id"); id >= 1 && id <= static_cast<int>(std::size(kEvents)))
    AdManager::TrackGemBuy(kEvents[id - 1], kEvents[id - 1]);
}

// The larger packs glitter more.
void Glitter(const Widgets& tile, const char* effect) {
  // The first tile gets effect "01", the others "02".
  const bool first = tile.Named("")->SiblingIndex() == 0;
  Page::Put(std::string(effect) + (first ? "01" : "02"), tile.Named("maxIco"));
}

}  // namespace

void ListDiamondPacks(const Widgets& page, std::string_view list) {
  page.List(list, "diamondBuyingItem", Rows("RechargeGoogle", "type", 0), [](const Widgets& tile, const Row& row) {
    const Pack pack(row);
    tile.Picture("maxIco", row.Text("picture"));
    Glitter(tile, "EFF_zuanshi_xingguang");
    tile.Text("minIcoValText", "×" + Sum(row.Int("num")));
    tile.Show("moneyIco", false);
    tile.Text("price", pack.Price());
    tile.Click("buyButton", [pack] { pack.Buy(); });
  });
}

void ListGoldPacks(const Widgets& page, std::string_view list) {
  // Captured by reference, so List has to fill the tiles before this function returns. The third
  // row gets the picture that ends in "gold_03".
  int number = 0;
  page.List(list, "diamondBuyingItem", Rows("Shop", "type", 2), [&number](const Widgets& tile, const Row& pack) {
    tile.Picture("maxIco", "exchangemall_store_icon_gold_0" + std::to_string(++number));
    Glitter(tile, "EFF_jintiao_xingguang");
    tile.Text("minIcoValText", "×" + Sum(pack.Int("num")));
    PriceButton(tile, "buyButton", Money::Diamonds, pack.Int(InLanguage("price_")),
                [pack, picture = tile.Named("maxIco")] { BuyGold(pack, picture); });
  });
}
