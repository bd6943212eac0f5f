/*
 * Looks on free frames for a main-screen button whose first use is due, and puts the finger on it.
 * Due() chooses, `button_` keeps the choice, and the click handler set in OnStart reports the
 * first use to UiDataManager, then clears the choice and hides the finger.
 */
#include "engine/ui.h"
#include "frame/lessons.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/stars.h"
#include "ui/finger.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/page_frame.h"
#include "ui/ui_data_manager.h"

namespace {

constexpr const char *kTasks = "TaskButton", *kMaps = "SelectMapButton";

// Stars that open the second map.
int StarsToGoOn() { return StarsNeeded(Row::With("Scene", {{"scene_order", "2"}})); }

}  // namespace

// Points at a button of the main screen once, when its first use is due, until it is pressed.
class FingerHints final : public Page {
 public:
  void OnStart() override {
    stars_ = StarsToGoOn();
    for (const auto& [button, hint] :
         {std::pair(kTasks, &PlayerSaveData::isFirstTaskHint), std::pair(kMaps, &PlayerSaveData::isFirstUnlockMap)}) {
      Named(button)->Get<engine::Button>()->OnClick(
          [this, button, hint] {
            // A press counts only while the finger belongs to this button; an earlier one leaves
            // the hint for later.
            if (button_ != button) return;
            UiDataManager::Instance().FirstTime(hint);
            button_.clear();
            Pointing::HideFinger();
          },
          this);
    }
  }

  void OnFrame() override {
    const bool free = ServiceUpManage::instance->isKeyDown && PageFrame::OpenCode() == 0;
    if (!free || Lessons::IsTutorial || Pointing::IsShowingFinger()) return;
    // The choice outlasts the finger: if something else hides it, the same button is pointed at
    // again, without another run of Due() and its hint box.
    if (button_.empty()) button_ = Due();
    if (!button_.empty()) Pointing::ShowFinger(Named(button_), false);
  }

 private:
  std::string Due() const {
    const GlobalDataManater& player = Player();
    const PlayerSaveData& saved = UiDataManager::Instance().playerSaveData;
    // Tasks come before maps when both are due.
    if (saved.isFirstTaskHint && Named(kTasks)->Find("RedDot")->ActiveInScene()) {
      ServiceUpManage::instance->uiMainInterface->TaskHintBox(true, 0);
      return kTasks;
    }
    const bool may_go_on = player.CurMapNum() == 1 && player.GetCurMapData()->StarNum >= stars_;
    return saved.isFirstUnlockMap && may_go_on ? kMaps : "";
  }

  std::string button_;  // that the finger belongs to; empty: none
  int stars_ = 0;
};
ENGINE_COMPONENT(FingerHints);
