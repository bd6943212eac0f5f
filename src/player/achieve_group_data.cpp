/*
 * Builds a group of achievements from the tables and keeps its progress current. The constructor
 * joins the table rows with the progress and the list of taken rewards; afterwards one Update
 * takes new progress and the other newly taken rewards. FinishedNum must stay equal to the number
 * of entries with IsFinish set.
 */
#include "player/achieve_group_data.h"

#include <algorithm>

#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"

namespace {

bool Holds(const std::vector<int>& ids, const std::string& id) { return std::ranges::count(ids, ToInt(id)) > 0; }

}  // namespace

AchieveGroupData::AchieveGroupData(const Values& achieveDataDic, int groupId,
                                   const std::vector<int>& finishedSubAchieve)
    : GroupId(groupId) {
  const Row group("AchievementGroup", groupId);
  for (const std::string& reward : group.List("reward", '#')) {
    const std::vector<std::string> parts = ToStrArray2(reward, '_');
    // "2_50" becomes type 2 with value 50; an entry without exactly two parts is left out.
    if (parts.size() == 2) RewardDatas.push_back({ToInt(parts[0]), ToInt(parts[1])});
  }
  for (const std::string& id : group.List("task_list", '#')) {
    const Row row("Achievement", id);
    AchieveData data{id,
                     row.Int("target_type"),
                     row.Int("target_value"),
                     0,
                     row.Int("reward_type"),
                     row.Int("reward_value"),
                     Holds(finishedSubAchieve, id)};
    const auto value = achieveDataDic.find(std::to_string(data.TargetType));
    // Without an entry for its target type the progress stays 0.
    if (value != achieveDataDic.end()) data.CurValue = value->second;
    FinishedNum += data.IsFinish;
    AchieveDatas.push_back(std::move(data));
  }
  TotalNum = static_cast<int>(AchieveDatas.size());
}

void AchieveGroupData::Update(const Values& achieveDataDic) {
  for (AchieveData& data : AchieveDatas) {
    const auto value = achieveDataDic.find(std::to_string(data.TargetType));
    // A type that is missing keeps its earlier progress, so a partial map will do.
    if (value != achieveDataDic.end()) data.CurValue = value->second;
  }
}

void AchieveGroupData::Update(const std::vector<int>& finishedSubAchieve) {
  for (AchieveData& data : AchieveDatas) {
    // Entries already finished are skipped, so that the same list, sent again, neither counts nor
    // fires twice.
    if (data.IsFinish || !Holds(finishedSubAchieve, data.Id)) continue;
    data.IsFinish = true;
    ++FinishedNum;
    Fire("Msg_FinishSubAchieveReward");
  }
}
