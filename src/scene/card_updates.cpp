#include <algorithm>

#include "engine/json.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/tables/extension_string.h"
#include "net/global_data_manater.h"
#include "net/json_text.h"

namespace {

GlobalDataManater& Player() { return GlobalDataManater::Instance(); }
std::string Id(const engine::Json& card) { return card.contains("i") ? JsonText::Text(card.at("i")) : ""; }

}  // namespace

// Keeps the player's cards as the server reports them. Pages listen to the same messages, and come later.
class CardUpdates final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_UpdateCardData", [](const Values& args) {  // one card with its level
      const engine::Json card = JsonText::Object(args.at(0).ToText());
      std::vector<engine::Json>& cards = Player().CardLvData;
      const auto known = std::ranges::find(cards, Id(card), Id);
      if (Id(card).empty()) return;
      if (known != cards.end())
        *known = card;
      else
        cards.push_back(card);
    });
    On("Msg_updateCardTatolData", [](const Values& args) {  // pieces by item, as a card box brought them
      std::map<std::string, int> pieces;
      const engine::Json told = JsonText::Object(args.at(0).ToText());
      for (const auto& [item, number] : told.items()) {
        pieces[item] = JsonText::Int(number);
        Player().CardData[item] = pieces[item];
      }
      Player().CrutCardData = std::move(pieces);
    });
    On("Msg_updateSingleCardData",
       [](const Values& args) { Player().CardData[args.at(1).ToText()] = ToInt(args.at(2).ToText()); });
  }
};
ENGINE_COMPONENT(CardUpdates);
