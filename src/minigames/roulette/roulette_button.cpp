#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "frame/tables/row.h"
#include "minigames/roulette/roulette_controller.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/save_point.h"
#include "rules/cost.h"
#include "ui/main_screen/main_button.h"
#include "ui/ui_data_manager.h"

namespace {

constexpr int kTaughtChip = 10;  // the lesson waits for a player who has it

// The first time a lesson leads through a round by script. Where none is taught the player joins the others.
void BeginLesson() {
  if (Player().TutorialIndex >= static_cast<int>(SavePoint::Roulette) || Player().m_goldNum < kTaughtChip) return;
  Fire("Msg_TutorialRouletteStart");
  RouletteController::Instance->IsInTutorial = Lessons::IsTutorial;
}

// The button shows once the player had that much gold, or has taken some out of the reserve, and then for good.
class Opening final : public MsgListener {
 public:
  Opening() {
    On("Msg_upgradeGoldIncome", [](const engine::Values& args) {
      if (args.at(0).As<int>() >= 1) Open();
    });
  }
  bool IsOpen() {
    if (Player().m_goldNum + Player().GetCurMapData()->ChestGoldNum > least_) Open();
    return Saved().playerSaveData.isRouletteOpen;
  }

 private:
  static UiDataManager& Saved() { return UiDataManager::Instance(); }
  static void Open() {
    if (!std::exchange(Saved().playerSaveData.isRouletteOpen, true)) Saved().SaveDataToSettings();
  }

  int least_ = Cost(cost::kRouletteGold);
};

bool RouletteOpen() {
  static auto* const opening = new Opening;
  return opening->IsOpen();
}

const MainButton kButton("SelectMapButton1", {.page = "roulette", .opened = BeginLesson, .shown = RouletteOpen});

}  // namespace
