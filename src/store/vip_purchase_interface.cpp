/*
 * Shows the pack for the limited-time map and registers the button that leads to it. The page
 * swaps the buy button for another widget once the pack is owned.
 */
#include "frame/game_configs.h"
#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/main_screen/main_button.h"
#include "ui/page.h"
#include "ui/platform/pack.h"

namespace {

// The build is tested first; after that the current map's data must exist.
bool OnLimitedMap() { return !GameConfigs::ADVersion && Player().GetCurMapData()->IsActivityScene; }

const MainButton kButton("VipButton", {.page = "VipPurchaseInterface", .shown = OnLimitedMap});

}  // namespace

// Offers the pack that doubles the income of the limited-time resort.
class VipPurchaseInterface final : public Page {
 public:
  void OnStart() override {
    const Pack pack = Pack::Vip();
    Picture("picture", pack.row().Text("picture"));
    Text("gainText", "+100% " + UIText("gainText"));
    Text("fastProfit", "+ " + UIText("fastProfit"));
    for (int line = 1; line <= 3; ++line) Text("des" + std::to_string(line), pack.Line(line));
    Text("buyButton", pack.Price());
    // The same price again, for the state in which the buy button is hidden.
    Text("notBuyText", pack.Price());
    Click("buyButton", [pack] { pack.Buy(); });
    Click("closeBtn", [this] { Close(); });
    ShowBought();
    // Buy returns no result here, so the page looks again when this message comes.
    On("Msg_GetActivityShopData", [this](const Values&) { ShowBought(); });
  }

 private:
  void ShowBought() {
    const bool bought = Pack::HasVip(Player().m_mapId);
    Show("buyButton", !bought);
    Show("notBuyRt", bought);
  }
};
ENGINE_COMPONENT(VipPurchaseInterface);
