#include "engine/names.h"
#include "frame/tables/load_game_language.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/gold_exchange.h"
#include "rules/protocol.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/money.h"
#include "ui/offers.h"
#include "ui/page.h"

namespace {

std::shared_ptr<MapData> Map() { return Player().GetCurMapData(); }

// Opens by stars, which the limited-time resort has none of.
const MainButton kButton("SelectMapButton2",
                         {.page = "goldReservesPage", .shown = [] { return !Map()->IsActivityScene; }});

float Cash() { return static_cast<float>(ShownMoney(Money::Cash)); }

// A piece of gold costs that much cash on this map.
int GoldPrice() { return Row("Scene", Player().m_mapId).Int("gold_percent"); }

}  // namespace

// The map's safe: its gold goes to the player for a film, and cash can be turned into more of it.
class GoldReservesPage final : public Page {
 public:
  void OnStart() override {
    const bool open = Map()->StarNum >= kStarsToExchange;
    LiveText("haveReservesGoldTx", [] { return Sum(Map()->ChestGoldNum); });
    LiveText("greenBackTx", [] { return FormatNumber(Cash() > 0 ? "0,0.0" : "0.0", Cash()); });
    LiveText("shiftGoldTx", [] { return Sum(GoldFor(Cash(), GoldPrice())); });
    FilmButton(*this, "extractButton", AdEventId::Reward_gold, [this] { Extract(); });
    EnableWhile("extractButton", [] { return Map()->ChestGoldNum > 0; });
    Show("extractingAmount", WatchesFilms());
    Click("exchangeButton", [this] { Exchange(); });
    EnableWhile("exchangeButton", [this, open] { return open && !spent_; });
    Show("starTf", !open);
    Explain("extractingAmount");
    Named("Into")->Get<LoadGameLanguage>()->Replace(Sum(GoldPrice()));
    Click("helpButton", [this] { Help(true); });
    Click("helpItemTf", [this] { Help(false); });
    Click("closeBtn", [this] { Close(); });
  }

 private:
  void Help(bool shown) {
    Show("helpItemTf", shown);
    Show("goldReservesTf", !shown);
    if (shown) Explain("safeIntroduce");
  }

  void Explain(const char* text) {
    Named(text)->Get<LoadGameLanguage>()->Replace(std::to_string(Cost(cost::kReserveFilms)));
  }

  // The gold flies to the main screen when it is paid.
  void Extract() {
    if (Awaiting(SocketMessage::Net_gainChestGold)) return;
    Send({SocketMessage::Net_gainChestGold, ""});
    Send({SocketMessage::Net_RandomEvent, "0", std::to_string(static_cast<int>(AdEventId::Reward_gold))});
  }

  void Exchange() {
    if (Awaiting(SocketMessage::Net_exchangeGold)) return;
    Send({SocketMessage::Net_exchangeGold, ""}, this, [this](bool granted) {
      if (!granted) return;
      FlyReward(Money::Gold, Named("greenBackIco"), Named("goldIcoTf"));
      spent_ = GoldFor(Map()->CashNum, GoldPrice()) < 1;
    });
  }

  bool spent_ = false;  // there was no cash left for another exchange
};
ENGINE_COMPONENT(GoldReservesPage);
