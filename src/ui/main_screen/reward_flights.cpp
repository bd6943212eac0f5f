#include "frame/buses/msg_listener.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/protocol.h"
#include "ui/main_screen/money.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"

// Gains that no page has asked for, or whose page may be gone: they fly to the main screen when the server has paid
// them.
class RewardFlights final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_updateMapValue", [](const Values& args) {
      const std::string request = args.at(0).ToText();
      const bool given = request == SocketMessage::Net_FreeDiamon || request == SocketMessage::Net_share;
      if (given && Player().TempDiamond > 0) FlyReward(Money::Diamonds);
    });
    On("Msg_upgradeGoldIncome", [](const Values& args) {
      if (args.at(0).As<int>() >= 1 || args.at(1).As<int>() >= 1) FlyReward(Money::Gold);
    });
    On("Msg_UpdateBuffer", [](const Values&) {
      const Ref<UiMainInterface> main = ServiceUpManage::instance->uiMainInterface;
      const bool runs = Player().GetCurMapData()->ADDoubleBuffData.Seconds() >= 1;
      if (main && runs) FlyReward(Money::Cash, {}, main->Named("bufRtTf"));
    });
  }
};
ENGINE_COMPONENT(RewardFlights);
