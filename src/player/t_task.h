#pragma once

#include <string>

#include "rules/task_goal.h"

// One task of a map: a row of table "TaskData". Its progress is what the player's map holds by now.
struct TTask {
  std::string TaskID;
  std::string TaskName, Caption;
  std::string picture;
  std::string areaName;       // where it is to be done
  int associatId = 0;         // level row of a facility, or an area
  int type = 0;               // one of TaskGoal
  bool maybeDoubled = false;  // for a film
  int moneyType = 0;          // 1 diamonds, 2 cash, 3 gold
  int reward = 0;

  TaskGoal Goal() const;  // as it stands
  int TaskProgress() const { return Goal().Progress(); }
  int TaskTargetAmount() const { return Goal().Target(); }
  bool IsFinish() const { return Goal().Reached(); }
};
