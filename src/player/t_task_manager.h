#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/singleton.h"
#include "player/t_task.h"

// The open tasks of the current map. A task whose goal is reached is announced once, by "Msg_ShowTaskReward" [its id],
// and stays open until the server has paid for it.
class TTaskManager : public Singleton<TTaskManager>, public MsgListener {
 public:
  using Ids = std::optional<std::vector<std::string>>;  // nothing: the server sent no list

  static constexpr int ShowTaskNum = 3;

  TTaskManager();

  void Init(const Ids& finished);  // all tasks of the current map but the finished ones
  void UpdateTaskList(const Ids& finished);
  bool Open(const std::string& taskId) const { return Find(taskId); }
  const TTask* Find(const std::string& taskId) const;

  std::vector<TTask> GetCurrentShowTask() const;  // those that can be claimed first
  static bool HavePage();                         // else the ranking of the limited-time activity has its place
  bool CanClaim();                                // any of them; cheap enough for every frame

  void Announce();  // the next task that is done, unless one is being announced
  // The announcement is gone from the screen, with or without a claim.
  void FinishRewardCallback() { showing_reward_ = false; }
  // Asks the server for the reward, `times` 1 or 2 times; `then` once it has answered.
  static void Claim(const std::string& taskId, int times, Ref<Component> owner, std::function<void(bool granted)> then);

  Ids m_finishedIdList;

 private:
  std::vector<TTask> tasks_;            // in the order of table "TaskData"
  std::vector<std::string> announced_;  // reached before, or told already
  bool showing_reward_ = false;         // a finished task is being announced
  std::optional<bool> can_claim_;       // nothing: something has changed since the last look
};
