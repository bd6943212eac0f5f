/*
 * Takes the server's replies about cards into the player's data and tells the rest of the program
 * by messages. The table kCards ties each kind of reply to its handler. Where a handler stores
 * something and fires a message, it stores first, because the listeners read the player's data
 * when they hear it.
 */
#include <algorithm>

#include "engine/json.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/protocol.h"
#include "ui/platform/ad_manager.h"

namespace {

using Id = SocketMessage;

void OpenCardBox(const Reply& r) {
  const bool bought = r.Text(1) == Id::Net_buyCardBox;  // others are gifts
  // The box that was ordered becomes the current one before the message goes out, and the price
  // check below reads it too.
  if (bought) Player().Cards->boxid = Player().Cards->ordered_box;
  Fire("Msg_UpdateCard", {r.Text(1), r.Text(2)});
  if (bought && Row("CardBox", Player().Cards->boxid).Int("zuan") > 0)
    AdManager::TrackGemBuy("gemLegendaryChest", "GemLegendaryChest_Buy_Finish");
}

std::string CardOf(const engine::Json& card) { return card.contains("i") ? JsonText::Text(card.at("i")) : ""; }

// What one of the player's cards is now, or a card that is new.
void UpdateCard(const Reply& r) {
  const engine::Json card = JsonText::Object(r.Text(2));
  std::vector<engine::Json>& cards = Player().Cards->CardLvData;
  // CardOf serves as the projection, so the stored cards are compared by id alone.
  const auto known = std::ranges::find(cards, CardOf(card), CardOf);
  if (known != cards.end())
    *known = card;
  else if (Row("Card", CardOf(card)))
    cards.push_back(card);
  // A known card is replaced as a whole, and a new one is added only if the table "Card" has a row
  // for it. The message goes out in either case.
  Fire("Msg_UpdateCardData", {r.Text(2)});
}

const ReplyTo kCards = {
    {Id::Net_updateSingleCardData, 4,
     [](const Reply& r) {
       Player().Cards->CardData[r.Text(2)] = r.Int(3);
       Fire("Msg_updateSingleCardData", {r.Text(1), r.Text(2), r.Text(3)});
     }},
    {Id::Net_updateCardTatolData, 3,
     [](const Reply& r) {
       Player().Cards->TakeNewCards(JsonText::Object(r.Text(2)));
       Fire("Msg_updateCardTatolData", {r.Text(2)});
     }},
    {Id::Net_updateOpenData, 3, OpenCardBox},
    {Id::Net_updateCardData, 3, UpdateCard},
    {Id::Net_updateCardValueData, 0,
     [](const Reply& r) {
       Player().Cards->UpdateCardValue(r);
       Player().GetCurMapData()->UpdateIncomeAndPay();
     }},
};

}  // namespace
