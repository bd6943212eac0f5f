/*
 * Works out how a box can be opened now and sends the order. Offer asks FreeToday and sets up
 * either a free button or one with a price; both end in Open. The uses of the day come from the
 * server's record, while the mark of the first free box lies in the local settings.
 */
#include "store/card_box.h"

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "frame/tables/localization_manager.h"
#include "net/json_text.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/offers.h"
#include "ui/platform/ad_manager.h"

using engine::Settings;

namespace {

constexpr const char* kHadOne = "FreeCardBox";  // the first free one needs no film

// The server's record {"c":{"1":used},"t":when}; a new day begins at none.
int UsedToday() {
  const auto& record = Player().Cards->CardGiftList;
  if (!record) return 0;
  const auto counted = GlobalDataManater::GetSpecServerTime(JsonText::Int(record->value("t", engine::Json())));
  const auto today = Player().GetCurrServerTime();
  // Year, month and day must all agree, or the same day of another month would count as today.
  if (counted.year != today.year || counted.month != today.month || counted.day != today.day) return 0;
  const engine::Json used = record->value("c", engine::Json());
  return used.is_object() ? JsonText::Int(used.value("1", engine::Json())) : 0;
}

}  // namespace

std::vector<CardBox> CardBox::All() {
  std::vector<CardBox> boxes;
  for (const Row& row : Rows("CardBoxFront")) boxes.emplace_back(row.Int("id"));
  return boxes;
}

const std::string& CardBox::Name() const { return front_.Text(InLanguage("name_")); }

int CardBox::FreeToday() const {
  const int free = row_.Int("free_count");
  // A free_count of 3 with 1 used leaves 2; more uses than the limit give 0, not a negative
  // number.
  return free > 0 ? std::max(0, free - UsedToday()) : 0;
}

void CardBox::Offer(const Widgets& at, std::string_view button) const {
  const Widgets widget(at.Named(button));
  const bool free = FreeToday() > 0;
  // Both tests are needed: on a device without the mark, a player who has used a free box today
  // still gets the film.
  const bool first = !Settings::Has(kHadOne) && UsedToday() == 0;
  widget.Show("moneyIco", !free);
  if (free) {
    at.EnableWhile(button, [] { return true; });
    widget.LiveText("price", [] { return UIText("receive"); });
    FilmButton(
        at, button, AdEventId::normalchest_click, [box = *this] { box.Open(true); }, first);
  } else {
    // Diamonds come first: the gold column is read only when zuan is not above 0.
    const int diamonds = row_.Int("zuan");
    widget.ShowWhile("adIco", [] { return false; });
    PriceButton(at, button, diamonds > 0 ? Money::Diamonds : Money::Gold, diamonds > 0 ? diamonds : row_.Int("gold"),
                [box = *this] { box.Open(false); });
  }
}

void CardBox::Open(bool free) const {
  if (Awaiting(SocketMessage::Net_buyCardBox)) return;
  Player().Cards->ordered_box = std::to_string(id_);
  Send({SocketMessage::Net_buyCardBox, free ? "1" : "0", std::to_string(id_)}, AdManager::instacne,
       [free](bool granted) {
         // Marked only when the server agrees, so a refused order does not use up the box without
         // a film.
         if (granted && free) Settings::SetInt(kHadOne, 1);
       });
}
