#include <fmt/format.h>

#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/number_format.h"
#include "player/requests.h"
#include "player/t_task_manager.h"
#include "rules/protocol.h"
#include "ui/main_screen/money.h"
#include "ui/offers.h"
#include "ui/page.h"
#include "ui/page_calls.h"
#include "ui/page_frame.h"

namespace {

constexpr float kStaySeconds = 4;       // with films
constexpr float kSilentSeconds = 0.1f;  // in which who comes back is greeted by a window over it

const PageCall kCall("Msg_ShowTaskReward", "taskFinishHint");

}  // namespace

// Tells that a task is done, and offers its reward, once or doubled. In the version with films it soon leaves by
// itself, in the other one when the player has decided. Given: the task's id.
class TaskFinishHint final : public Page {
 public:
  void OnStart() override {
    const TTask* task = TTaskManager::Instance().Find(Given<std::string>(0));
    if (!task) return Close();
    Text("presentationTitleTex", task->TaskName);
    Picture("ico", task->picture);
    Picture("rewardIco", task->moneyType == 1 ? "icon_ty_zs" : "icon_ty_sjjm_xhqb");
    Text("rewardSumText", Sum(task->reward));
    Text("progressBarText", fmt::format("{0}/{0}", task->TaskTargetAmount()));
    ShowWhile("Panel", [page = object()] {  // a window that opens later isn't laid over it, nor it over the tasks
      return !Lessons::IsTutorial && !IsOpen("taskmanagement") &&
             (PageFrame::OpenCode() == 0 || page->SiblingIndex() == page->Parent()->ChildCount() - 1);
    });
    Show("closeBtn", !GameConfigs::ADVersion && TTaskManager::HavePage());  // where the reward goes on waiting
    Click("closeBtn", [this] { Close(); });
    Show("boubleGetButton", task->maybeDoubled);
    Click("getButton", [this, task = *task] { Take(task, 1); });
    FilmButton(*this, "boubleGetButton", AdEventId::boubleTask, [this, task = *task] { Take(task, 2); });
    On("Msg_TaskRewardError", [this](const Values&) { Close(); });
  }
  void OnFrame() override {
    if (Awaiting(SocketMessage::Net_taskReward) || FilmRuns()) return;
    if (Named("Panel")->Active()) {
      const bool silent = shown_ < kSilentSeconds;
      shown_ += Time::UnscaledDelta();
      if (silent && shown_ >= kSilentSeconds) AudioMannager::Instance().PlaySound("ui_win_resource");
    }
    const bool taken = !TTaskManager::Instance().Open(Given<std::string>(0));
    if (taken || (shown_ > kStaySeconds && GameConfigs::ADVersion)) Close();
  }
  void OnDestroy() override {
    TTaskManager::Instance().FinishRewardCallback();
    if (Get<PageFrame>()->Closing()) TTaskManager::Instance().Announce();
  }

 private:
  void Take(const TTask& task, int times) {
    if (Awaiting(SocketMessage::Net_taskReward)) return;
    Text("rewardSumText", Sum(task.reward * times));
    TTaskManager::Claim(task.TaskID, times, this, [this, money = TaskMoney(task.moneyType)](bool granted) {
      if (granted) FlyReward(money, Named("rewardIco"));
      Close();
    });
  }

  float shown_ = 0;  // seconds
};
ENGINE_COMPONENT(TaskFinishHint);
