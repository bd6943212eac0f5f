/*
 * Turns one row of the GeneralManager table into texts, a price and a purchase; Says puts the
 * number from Promise into the text.
 */
#include "store/general_manager.h"

#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "rules/cost.h"
#include "ui/platform/ad_manager.h"

std::string GeneralManager::Says(const std::string& what) const {
  std::string text =
      LocalizationManager::Instance().GetExcelValue("Launguage", "name", row_.Text("name") + what, "desc_");
  // Only the first '|' is replaced; a text without one stays as it is.
  if (const size_t gap = text.find('|'); gap != text.npos) text.replace(gap, 1, std::to_string(Promise()));
  return text;
}

int GeneralManager::Promise() const {
  constexpr int kHour = 3600;
  const int value = row_.Int("value");
  // A value of 80 is shown as 20 here. For offlineType the seconds are added up and cut to whole
  // hours: 7200 + 5400 gives 3.
  if (type_ == ManagerType::buildType) return 100 - value;
  return type_ == ManagerType::offlineType ? (Cost(cost::kLongestAway) + value) / kHour : value;
}

std::string GeneralManager::Price() const {
  if (Hired()) return UIText("Hired");
  const bool chinese = LocalizationManager::Instance().LanguageName() == LocalizationManager::LANGUAGE_CHINESE;
  return (chinese ? "¥" : "$") + row_.Text("price");
}

bool GeneralManager::Hired() const { return Player().HaveManagerOf(type_); }

void GeneralManager::Hire() const { AdManager::BuyButtonClick(row_.Text("purchaseId")); }
