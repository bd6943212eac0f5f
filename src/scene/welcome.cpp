/*
 * Opens the pages that meet the player on a map. A finished load, or a return from away while in a
 * map, starts Begin, which shows either the report of the time away or, half a second later, what
 * Greet picks. HasShowedUI in the player data stops Greet once it has done its work.
 */
#include "scene/welcome.h"

#include <algorithm>

#include "engine/json.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "player/map_data.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page.h"

void Greet() {
  GlobalDataManater& player = Player();
  if (Lessons::IsTutorial || player.HasShowedUI) return;
  if (player.Today->PayLottery_First && Page::Exists("RotaryTable")) {
    player.HasShowedUI = static_cast<bool>(Page::Open("RotaryTable", {"Greeting"}));  // else on the next map
    // If the page did not open, both flags stay as they were, and the next Greet tries the wheel
    // again.
    player.Today->PayLottery_First = !player.HasShowedUI;
    return;
  }
  player.HasShowedUI = true;
  // Takes the first mail in list order that is not yet accepted; later ones wait.
  const auto open =
      std::ranges::find_if(player.Mail->MailList, [](const auto& mail) { return mail->State != MailState::Accepted; });
  if (open != player.Mail->MailList.end()) Page::Open("UIMailContent", {(*open)->Id});
}

// Greets the player in a map, and tells when staff leaves during the game.
class Welcome final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_LoadingMapFinish", [this](const Values&) {
      in_map_ = true;
      StartTask(Begin());
    });
    On("Msg_changeScene", [this](const Values&) { in_map_ = false; });  // the next map tells what the time away brought
    On("Msg_BackFromAway", [this](const Values&) {
      if (in_map_) StartTask(Begin());
    });
    On("Msg_autoDismissal", [](const Values& args) {
      if (!args.empty()) Page::Open("onlineDepartureInterface");
    });
  }

 private:
  Task Begin() {
    co_await NextFrame();
    const auto map = Player().GetCurMapData();
    // Reads the flag and clears it in one step, so one absence is reported once.
    if (std::exchange(map->IsShowOffline, false)) {
      Page::Open("offlineearnings");
    } else {
      co_await Seconds(0.5f);
      Greet();
    }
    ServiceUpManage::instance->isKeyDown = true;
  }

  bool in_map_ = false;
};
ENGINE_COMPONENT(Welcome);
