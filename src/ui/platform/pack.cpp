/*
 * Answers what a pack is called, holds and costs and whether it has been bought, and starts its
 * purchase. The texts come from table columns picked by the current language, while ownership is a
 * search for the row's id in the player's shop list.
 */
#include "ui/platform/pack.h"

#include <algorithm>

#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/activity_data.h"
#include "player/global_data_manater.h"
#include "ui/platform/ad_manager.h"

namespace {

std::string Language() { return LocalizationManager::Instance().LanguageName(); }
bool Chinese() { return Language() == LocalizationManager::LANGUAGE_CHINESE; }

}  // namespace

const std::string& Pack::Name() const { return row_.Text(Chinese() ? "des" : "name_English"); }

std::string Pack::Line(int number) const { return row_.Text("des_" + Language() + "_" + std::to_string(number)); }

Pack Pack::Vip() { return Pack(Row::With("ActivityCasinoShop", {{"group", "4"}}).Int("buy_id")); }

bool Pack::HasVip(const std::string& map) {
  // Takes a row of the shop table, whose "buy_id" leads to the pack itself.
  const auto bought = [](const Row& sold) { return Pack(sold.Int("buy_id")).Bought(); };
  const auto packs = Rows("ActivityCasinoShop", "group", Row("ActivityCasinoScene", map).Int("act_shop"));
  return Vip().Bought() || (packs.size() > 1 && bought(packs[0]) && bought(packs[1]));
}

// A bare "4.99" gets a sign and becomes "$4.99", while a price that has its sign, or an empty one,
// passes unchanged.
std::string Pack::Price() const {
  const std::string& price = row_.Text("price_" + Language());
  const bool whole = price.empty() || price.starts_with("$") || price.starts_with("￥");
  return whole ? price : (Chinese() ? "￥" : "$") + FormatNumber("#,0.0#", ToFloat(price));
}

// Without a shop list nothing counts as bought.
bool Pack::Bought() const {
  const auto& bought = Player().Activity->ShopBuyList;
  return bought && std::ranges::count(*bought, row_.Int("id")) > 0;
}

void Pack::Buy() const { AdManager::BuyButtonClick(row_.Text("productId")); }
