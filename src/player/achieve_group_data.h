#pragma once

#include <map>
#include <string>
#include <vector>

struct AchieveData {
  std::string Id;  // row of table "Achievement"
  int TargetType = 0, TargetValue = 0;
  int CurValue = 0;
  int RewardType = 0, RewardValue = 0;  // 1 cash, 2 gold, 3 diamonds
  bool IsFinish = false;                // the reward is taken
};

struct RewardData {
  int Type = 0, value = 0;  // as RewardType
};

// The group of achievements that the player works on in one map.
class AchieveGroupData {
 public:
  using Values = std::map<std::string, int>;  // progress by target type

  AchieveGroupData(const Values& achieveDataDic, int groupId, const std::vector<int>& finishedSubAchieve);

  void Update(const Values& achieveDataDic);
  void Update(const std::vector<int>& finishedSubAchieve);

  int GroupId;  // row of table "AchievementGroup"
  std::vector<AchieveData> AchieveDatas;
  std::vector<RewardData> RewardDatas;
  int TotalNum = 0, FinishedNum = 0;
  bool IsFinished = false;  // every group of the map is done
};
