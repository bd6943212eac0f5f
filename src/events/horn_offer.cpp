#include "frame/tables/row.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/offers.h"
#include "ui/page.h"

// Fills the horn's meter at once and makes it refill faster for a while; each further time of a day costs more.
class HornOffer final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] { Close(); });
    const auto price = [] { return Cost(cost::kHorn) + Cost(cost::kFurtherHorn) * Player().Today->HornKingTimes; };
    PriceButton(*this, "hornRightButton", Money::Diamonds, price, [this] {
      if (!Awaiting(SocketMessage::Net_AddGuestsByClick))
        Send({SocketMessage::Net_AddGuestsByClick, "2"}, this, [this](bool) { Close(); });
    });
  }
};
ENGINE_COMPONENT(HornOffer);
