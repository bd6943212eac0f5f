#pragma once

#include <optional>
#include <string>
#include <vector>

#include "frame/singleton.h"

// The open tasks of the current map.
class TTaskManager : public Singleton<TTaskManager> {
 public:
  using Ids = std::optional<std::vector<std::string>>;  // nothing: the server sent no list

  void Init(const Ids& finished);  // all tasks of the current map but the finished ones
  void UpdateTaskList(const Ids& finished);
  bool Open(const std::string& taskId) const;

  Ids m_finishedIdList;

 private:
  std::vector<std::string> m_tasks;  // ids, in the order of table "TaskData"
  bool m_showingReward = false;      // a finished task is being announced
};
