#include "scene/welcome.h"

#include <algorithm>

#include "engine/json.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "player/global_data_manater.h"
#include "player/mail_data.h"
#include "player/map_data.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page.h"

void ShowNextWelcome() {
  GlobalDataManater& player = Player();
  if (Lessons::IsTutorial || player.HasShowedUI) return;
  if (std::exchange(player.PayLottery_First, false) && Page::Exists("RotaryTable") && Page::Open("RotaryTable")) return;
  player.HasShowedUI = true;
  const auto open =
      std::ranges::find_if(player.MailList, [](const auto& mail) { return mail->State != MailState::Accepted; });
  if (open != player.MailList.end()) Page::Open("UIMailContent", {(*open)->Id});
}

// Greets the player in a map, and tells when staff leaves during the game.
class Welcome final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_LoadingMapFinish", [this](const Values&) {
      in_map_ = true;
      StartTask(Greet());
    });
    On("Msg_BackFromAway", [this](const Values&) {
      if (in_map_) StartTask(Greet());
    });
    On("Msg_autoDismissal", [](const Values& args) {
      if (!args.empty()) Page::Open("onlineDepartureInterface");
    });
  }

 private:
  Task Greet() {
    co_await NextFrame();
    const auto map = Player().GetCurMapData();
    if (std::exchange(map->IsShowOffline, false)) {
      Page::Open("offlineearnings");
    } else {
      co_await Seconds(0.5f);
      ShowNextWelcome();
    }
    ServiceUpManage::instance->isKeyDown = true;
  }

  bool in_map_ = false;
};
ENGINE_COMPONENT(Welcome);
