/*
 * Fills the player's page with name, head and latest map, and leads on to mail, sharing and the
 * legal texts. A click on a sound switch changes the flag in the shared playerSaveData and the
 * volume at once, while writing to the settings waits for OnDestroy. The head is drawn again on
 * Msg_UpdatePlayerHead, so a choice made in another window shows up here. MailWaits serves both
 * the button on the main screen and the red point on this page.
 */
#include <algorithm>

#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "rules/cost.h"
#include "ui/main_screen/main_button.h"
#include "ui/page.h"
#include "ui/platform/ad_manager.h"
#include "ui/ui_data_manager.h"

namespace {

struct Switch {
  // Also the path under which ShowSwitch finds the children On and Off.
  const char* button;
  bool PlayerSaveData::*on;
  void (*set_volume)(float);
};
// Click handlers keep the address of an entry, which holds because this array lives as long as the
// program.
constexpr Switch kSwitches[] = {
    {"music", &PlayerSaveData::isMusicOn, AudioMannager::SetMusicVolume},
    {"sound", &PlayerSaveData::isSoundOn, AudioMannager::SetSFXVolume},
};

// Each mail that isn't accepted counts, whether or not it brings a reward.
bool MailWaits() {
  return std::ranges::any_of(Player().Mail->MailList,
                             [](const auto& mail) { return mail->State != MailState::Accepted; });
}
const MainButton kButton("SettingButton", {.page = "androidSettingPlanePage", .news = MailWaits});

bool ShareIsRewarded() { return Player().Today->ShareTimes == 0; }

std::string LatestMapName() {
  // The name in the Scene table is itself a key: Launguage turns it into text, with one column for
  // each language.
  const std::string key = Row("Scene", Player().LastestMapId()).Text("name");
  return Row::With("Launguage", {{"name", key}}).Text(LocalizationManager::Instance().LanguageName());
}

}  // namespace

// The player's own page: picture, name, sounds, and the ways to mail and prizes.
class AndroidSettingPlanePage final : public Page {
 public:
  void OnStart() override {
    const GlobalDataManater& player = Player();
    Text("playerNameTxt", player.m_userName);
    Text("curUnlockSceneNameTxt", FillIn(UIText("LatestMap"), {LatestMapName()}));
    ShowHead();
    On("Msg_UpdatePlayerHead", [this](const Values&) { ShowHead(); });
    Click("ChangeHeadBtn", [] { Page::Open("UISelectHead"); });
    Click("MailBtn", [] { Page::Open("UIMail"); });
    ShowWhile("mailRedPoint", MailWaits);
    for (const Switch& one : kSwitches) {
      ShowSwitch(one);
      Click(one.button, [this, &one] {
        // Must be a reference, or the flip would change a copy and be lost to ShowSwitch and to
        // saving.
        bool& on = UiDataManager::Instance().playerSaveData.*one.on;
        on = !on;
        one.set_volume(on ? 1 : 0);
        ShowSwitch(one);
      });
    }
    ShowWhile("gift", ShareIsRewarded);
    LiveText("ShareLabel", [] {
      // The number of the reward is named just while today's count of shares is 0; afterwards the
      // label is a fixed text.
      if (!ShareIsRewarded()) return UIText("ShareLabel2");
      return FillIn(UIText("ShareLabel1"), {std::to_string(Cost(cost::kFirstShare))});
    });
    Click("ShareBtn", [] { AdManager::Share(); });
    Click("ProtocolReadBtn", [] { AdManager::OpenUserterm(); });
    Click("PrivacyPolicyReadBtn", [] { AdManager::OpenPrivatePage(); });
    Click("closeBtn", [this] { Close(); });
  }
  void OnDestroy() override { UiDataManager::Instance().SaveDataToSettings(); }

 private:
  void ShowHead() { Picture("PlayerHeadImg", Row("Head", Player().PlayrHeadId()).Text("icon")); }
  void ShowSwitch(const Switch& one) {
    const bool on = UiDataManager::Instance().playerSaveData.*one.on;
    Show(std::string(one.button) + "/On", on);
    Show(std::string(one.button) + "/Off", !on);
  }
};
ENGINE_COMPONENT(AndroidSettingPlanePage);
