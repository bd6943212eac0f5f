/*
 * Keeps the open tasks of the current map, judges them by what the map holds, and announces and
 * claims their rewards. Init reads them from the table, and UpdateTaskList takes out those on the
 * server's list of finished ones. No progress is stored: each look at a task builds its goal anew
 * from the map's regions. A progress message drops the cached answer of CanClaim and runs
 * Announce, which shows one task and then waits for FinishRewardCallback.
 */
#include "player/t_task_manager.h"

#include <algorithm>

#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/log_util_zelb.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/requests.h"
#include "rules/protocol.h"

namespace {

TTask Read(const Row& row) {
  const std::string& language = LocalizationManager::Instance().LanguageName();
  TTask task;
  task.TaskID = row.Id();
  task.TaskName = row.Text("name_" + language);
  task.Caption = row.Text("desc_" + language);
  task.picture = row.Text("task_icon");
  task.areaName = row.Text("area_id");
  task.associatId = row.Int("associat_id");
  task.type = row.Int("type");
  task.maybeDoubled = row.Bool("task_add");
  // Pages show the first entry; the server pays them all.
  const std::vector<std::string> rewards = ToStrArray2(row.Text("reward"), '|');
  const std::vector<std::string> reward = rewards.empty() ? rewards : ToStrArray2(rewards.front(), '_');
  // Three parts are needed, and the first isn't read: "1_2_500|1_1_5" shows 500 of money type 2.
  // In another form both numbers stay 0.
  if (reward.size() == 3) {
    task.moneyType = ToInt(reward[1]);
    task.reward = ToInt(reward[2]);
  }
  return task;
}

}  // namespace

TaskGoal TTask::Goal() const {
  TaskGoal goal(Row("TaskData", TaskID), Row("SceneAreaFacilityLevel", associatId));
  for (const auto& region : Player().GetCurMapData()->RegionDatas) {
    goal.CountArea(ToInt(region->RegionId), region->Built());
    for (const ItemData& item : region->ItemDatas)
      goal.CountFacility(Row("SceneAreaFacilityLevel", item.ItemId), region->Built());
  }
  return goal;
}

TTaskManager::TTaskManager() {
  On("Msg_UpdateTaskProgress", [this](const engine::Values&) {
    can_claim_.reset();
    Announce();
  });
  // Of what was reached before the player came to this map, one task is announced for all. While an activity is played
  // there is no page of tasks: each is paid when it is announced.
  On("Msg_LoadingMapFinish", [this](const engine::Values&) {
    announced_.clear();  // nobody saw what was told on the way here
    showing_reward_ = false;
    Announce();
    if (!HavePage()) return;
    // Comes after Announce: marked before it, these would all count as told and none would be
    // shown.
    for (const TTask& task : tasks_)
      if (task.IsFinish()) announced_.push_back(task.TaskID);
  });
}

void TTaskManager::Init(const Ids& finished) {
  tasks_.clear();
  if (Rows("TaskData").empty()) return;
  const std::string& map = Player().m_mapId;
  // An id that the table holds twice for a map is taken once.
  for (const Row& row : Rows("TaskData", "map_id", map))
    if (!Open(row.Id())) tasks_.push_back(Read(row));
  UpdateTaskList(finished);
}

void TTaskManager::UpdateTaskList(const Ids& finished) {
  can_claim_.reset();
  // Without a list the tasks stay as they are, and no change is told.
  if (!finished) return LogUtil_zelb::LogSocket("UpdateTaskList");
  m_finishedIdList = finished;
  std::erase_if(tasks_, [&](const TTask& task) { return std::ranges::count(*finished, task.TaskID) > 0; });
  Fire("Msg_TaskListChanged");
}

bool TTaskManager::HavePage() { return GameConfigs::ADVersion || !Player().GetCurMapData()->IsActivityScene; }

// Points into tasks_, so it holds only until Init or UpdateTaskList changes the list.
const TTask* TTaskManager::Find(const std::string& taskId) const {
  const auto found = std::ranges::find(tasks_, taskId, &TTask::TaskID);
  return found == tasks_.end() ? nullptr : &*found;
}

void TTaskManager::Announce() {
  if (showing_reward_ || Lessons::IsTutorial) return;
  for (const TTask& task : tasks_) {
    if (!task.IsFinish() || std::ranges::count(announced_, task.TaskID)) continue;
    announced_.push_back(task.TaskID);
    // Set before the message goes out, so that a listener which ends the announcement at once
    // isn't overruled. The loop is left with it, as a listener may change tasks_.
    showing_reward_ = true;
    return Fire("Msg_ShowTaskReward", {std::string(task.TaskID)});
  }
}

std::vector<TTask> TTaskManager::GetCurrentShowTask() const {
  std::vector<TTask> shown = tasks_;
  // Sorts a copy; within both halves the table's order holds. Of A, B, C, D with C and D finished,
  // C, D, A are shown.
  std::ranges::stable_partition(shown, &TTask::IsFinish);
  if (shown.size() > ShowTaskNum) shown.resize(ShowTaskNum);
  return shown;
}

bool TTaskManager::CanClaim() {
  if (!can_claim_) can_claim_ = std::ranges::any_of(tasks_, &TTask::IsFinish);
  return *can_claim_;
}

void TTaskManager::Claim(const std::string& taskId, int times, Ref<Component> owner,
                         std::function<void(bool granted)> then) {
  Send({SocketMessage::Net_taskReward, taskId, std::to_string(times)}, owner, std::move(then));
}
