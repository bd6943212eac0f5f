#include <algorithm>

#include "engine/json.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "net/json_text.h"
#include "player/global_data_manater.h"

namespace {

std::string Id(const engine::Json& card) { return card.contains("i") ? JsonText::Text(card.at("i")) : ""; }

}  // namespace

// Keeps the levels of the player's cards as the server reports them. Pages listen to the same message, and come later.
class CardUpdates final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_UpdateCardData", [](const Values& args) {
      const engine::Json card = JsonText::Object(args.at(0).ToText());
      std::vector<engine::Json>& cards = GlobalDataManater::Instance().CardLvData;
      const auto known = std::ranges::find(cards, Id(card), Id);
      if (Id(card).empty()) return;
      if (known != cards.end())
        *known = card;
      else
        cards.push_back(card);
    });
  }
};
ENGINE_COMPONENT(CardUpdates);
