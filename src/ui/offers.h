#pragma once

#include <functional>
#include <string_view>

#include "ui/main_screen/money.h"
#include "ui/platform/ad_event_id.h"
#include "ui/widgets.h"

// The two ways in which a page lets its player pay. Their looks are the template parts `price_button` and
// `film_button`.
//   PriceButton(row, "buyButton", Money::Gold, box.gold, [id] { Buy(id); });
//   FilmButton(*this, "adButton", AdEventId::RotaryTable_, [this] { Spin(); });

// Shows picture and price; grey while the player has less, and for good without a price.
void PriceButton(const Widgets& at, std::string_view button, Money money, int price, std::function<void()> buy);
void PriceButton(const Widgets& at, std::string_view button, Money money, std::function<int()> price,
                 std::function<void()> buy);  // a price that changes while it is seen

// `then` follows when a film was watched to its end; at once for those who need none, or when this one is free.
void FilmButton(const Widgets& at, std::string_view button, AdEventId reason, std::function<void()> then,
                bool free = false);
bool WatchesFilms();  // false once the manager who does it for the player is hired
bool FilmRuns();
