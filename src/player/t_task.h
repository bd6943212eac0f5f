#pragma once

#include <string>

// One task of a map: a row of table "TaskData". Its progress is what the player's map holds by now.
struct TTask {
  enum Type { ReachLevel = 1, Build = 2 };

  std::string TaskID;
  std::string TaskName, Caption;
  std::string picture;
  std::string areaName;  // where it is to be done
  int associatId = 0;    // level row of a facility, or an area
  int type = 0, target = 0;
  bool anyOfFamily = false;   // built facilities count whatever their level row
  bool maybeDoubled = false;  // for a film
  int moneyType = 0;          // 1 diamonds, 2 cash, 3 gold
  int reward = 0;

  int TaskProgress() const;
  int TaskTargetAmount() const { return target; }
  bool IsFinish() const { return TaskProgress() >= target; }
};
