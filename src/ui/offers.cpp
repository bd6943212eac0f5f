/*
 * Wires the buttons with which a player pays by money or by watching an ad. Price, balance and the
 * need for an ad are read through lambdas while the button is in use, so a changed balance or a
 * newly hired manager takes effect without wiring it again.
 */
#include "ui/offers.h"

#include "engine/ui.h"
#include "frame/tables/number_format.h"
#include "player/global_data_manater.h"
#include "rules/manager_type.h"
#include "ui/main_screen/money_counters.h"
#include "ui/platform/ad_manager.h"
#include "ui/platform/watch_ad.h"

namespace {

const char* PictureOf(Money money) {
  if (money == Money::Cash) return "icon_ty_qb";
  return money == Money::Gold ? "icon_gold" : "icon_ty_zs";
}

}  // namespace

void PriceButton(const Widgets& at, std::string_view button, Money money, int price, std::function<void()> buy) {
  PriceButton(
      at, button, money, [price] { return price; }, std::move(buy));
}

void PriceButton(const Widgets& at, std::string_view button, Money money, std::function<int()> price,
                 std::function<void()> buy) {
  const Widgets inside(at.Named(button));
  inside.Picture("moneyIco", PictureOf(money));
  inside.LiveText("price", [price] { return price() > 0 ? Sum(price()) : "-"; });
  // A price of 0 or less shows as a dash and keeps the button disabled, whatever the player owns.
  at.EnableWhile(button, [money, price] { return price() > 0 && MoneyCounters::Owned(money) >= price(); });
  at.Click(button, std::move(buy));
}

void FilmButton(const Widgets& at, std::string_view button, AdEventId reason, std::function<void()> then, bool free) {
  const Ref<Object> widget = at.Named(button);
  if (!widget) return;
  Widgets(widget).ShowWhile("adIco", [free] { return !free && WatchesFilms(); });
  // Reported once, when the button is set up, and only if a tap would then lead to an ad.
  if (!free && WatchesFilms()) AdManager::AdButtonShowTrack(reason);
  at.Click(button, [reason, then = std::move(then), free, owner = widget->GetInChildren<engine::Button>(true)] {
    if (free || !WatchesFilms()) return then();
    WatchAd(reason, owner, then);
  });
}

bool WatchesFilms() { return !Player().HaveManagerOf(ManagerType::adType); }
