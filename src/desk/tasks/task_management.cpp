/*
 * Lists the map's current tasks, each with a button that claims the reward or leads to the place
 * of the task. Refill builds the rows from TTaskManager when the page opens and again on messages
 * about progress or a changed list. Claim doesn't touch the rows itself but relies on those
 * messages. The first opening of the page also brings a visitor and may point a finger at a task's
 * button.
 */
#include <fmt/format.h>

#include "facilities/facility_pages.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/first_time.h"
#include "frame/reports.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "player/global_data_manater.h"
#include "player/kinds/car_type.h"
#include "player/requests.h"
#include "player/t_task_manager.h"
#include "rules/manager_type.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/money.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"

namespace {

// Hangs on the main button's opened hook instead of OnStart; FirstTime limits the report to the
// first entry.
void OpenedTasks() {
  ServiceUpManage::instance->uiMainInterface->TaskHintBox(false, 0);
  if (FirstTime("FirstTaskEnter")) TrackEvent("ftue_35_taskEnter");
}

const MainButton kButton(
    "TaskButton", {.page = "taskmanagement", .in_activity = "UILimitGambleRank", .opened = OpenedTasks, .news = [] {
                     // HavePage is asked first, so CanClaim isn't reached where the tasks have no
                     // page.
                     return TTaskManager::HavePage() && TTaskManager::Instance().CanClaim();
                   }});

}  // namespace

// The next tasks of the map: their rewards, and the way to where they are done.
class TaskManagement final : public Page {
 public:
  void OnStart() override {
    // This name is a key into Launguage, not yet a text to show.
    const std::string map = Row("Scene", Player().m_mapId).Text("name");
    Text("Title", Row::With("Launguage", {{"name", map}}).Text(LocalizationManager::Instance().LanguageName()));
    Click("closeBtn", [this] { Close(); });
    Put("hiringManagersItem", Named("Offer"), {ManagerType::buildType});
    Refill();
    On("Msg_UpdateTaskProgress", [this](const Values&) { Refill(); });
    On("Msg_TaskListChanged", [this](const Values&) { Refill(); });
    // Everything below belongs to the first opening alone; a step needed at each opening has to go
    // above this return.
    if (!UiDataManager::Instance().FirstTime(&PlayerSaveData::isFirstOpenTaskPage)) return;
    Fire("Msg_GameRandomEvent", {CarType::luxury_car, 0});  // the sponsor comes to see the new manager
    // An empty list has no button to point at, and a finger that is already showing is left alone.
    if (!TTaskManager::Instance().GetCurrentShowTask().empty() && !Pointing::IsShowingFinger())
      Later(0.4f, [this] { Pointing::ShowFinger(Named("leaveForButton"), false); });
  }

 private:
  void Refill() {
    const std::vector<TTask> tasks = TTaskManager::Instance().GetCurrentShowTask();
    Show("contonRt", tasks.empty());
    List("Tasks", "taskMessageItem", tasks, [this](const Widgets& row, const TTask& task) {
      // Capped at the target, so 12 of 10 reads as 10/10 and the bar ends at full.
      const int progress = std::min(task.TaskProgress(), task.TaskTargetAmount());
      const bool done = task.IsFinish();
      row.Picture("ico", task.picture);
      row.Text("describeText", task.Caption);
      row.Picture("rewardIco", task.moneyType == 1 ? "icon_ty_zs" : "icon_ty_sjjm_xhqb");
      row.Text("numberText", ShortNumber(task.reward));
      row.Text("progressSum", fmt::format("{}/{}", progress, task.TaskTargetAmount()));
      // The max avoids a division by zero when a task has a target of 0.
      row.Fill("progressBar", static_cast<float>(progress) / static_cast<float>(std::max(1, task.TaskTargetAmount())));
      row.Text("leaveForButton", UIText(done ? "receive" : "GoTo"));
      // Row, task and done are copied, because the click comes after this pass over the list. The
      // button thus does what its label said when drawn, until the next Refill.
      row.Click("leaveForButton", [this, row, task, done] {
        if (done) return Claim(row, task);
        // The page goes first, so that it doesn't cover the place the player is led to.
        Destroy(object());
        PositionAreaGoto(task.areaName, task.associatId);
      });
    });
  }

  // One claim at a time: the answer names no task.
  void Claim(const Widgets& row, const TTask& task) {
    if (Awaiting(SocketMessage::Net_taskReward)) return;
    // Times is 1 here: the reward is claimed undoubled.
    TTaskManager::Claim(task.TaskID, 1, this, [row, money = TaskMoney(task.moneyType)](bool granted) {
      if (granted) FlyReward(money, row.Named("rewardIco"));
    });
  }
};
ENGINE_COMPONENT(TaskManagement);
