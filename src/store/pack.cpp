/*
 * Reads the names, lines and prices of a pack from its table row by the language in use, and hands
 * a purchase on to AdManager by product id.
 */
#include "store/pack.h"

#include <algorithm>

#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/global_data_manater.h"
#include "store/ad_manager.h"

namespace {

std::string Language() { return LocalizationManager::Instance().LanguageName(); }
bool Chinese() { return Language() == LocalizationManager::LANGUAGE_CHINESE; }

}  // namespace

const std::string& Pack::Name() const { return row_.Text(Chinese() ? "des" : "name_English"); }

std::string Pack::Line(int number) const { return row_.Text("des_" + Language() + "_" + std::to_string(number)); }

std::string Pack::Price() const {
  std::string number = row_.Text("price_" + Language());
  // Drops a sign from the table, as ToFloat needs a bare number: "$4.99" gives 4.99, shown as
  // "$4.99" or, in Chinese, "￥4.99".
  for (const std::string_view sign : {"$", "￥"})
    if (number.starts_with(sign)) number.erase(0, sign.size());
  return (Chinese() ? "￥" : "$") + FormatNumber("#,0.##", ToFloat(number));
}

bool Pack::Bought() const {
  // Without a list nothing counts as bought.
  const auto& bought = GlobalDataManater::Instance().ShopBuyList;
  return bought && std::ranges::count(*bought, row_.Int("id")) > 0;
}

void Pack::Buy() const { AdManager::BuyButtonClick(row_.Text("productId")); }
