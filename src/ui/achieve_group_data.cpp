/*
 * Builds one group of achievements from the tables "AchievementGroup" and "Achievement", then
 * keeps its progress up to date. The constructor reads rewards and members and takes over values
 * and finished ones without sending messages. Afterwards one Update takes new values and the other
 * newly finished ids, and both report changes by message. FinishedNum counts the entries whose
 * IsFinish is set, so the two have to change together.
 */
#include "ui/achieve_group_data.h"

#include <algorithm>

#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "tutorial/tutorial_manager.h"

namespace {

std::string Cell(const std::string& table, const std::string& row, const std::string& column) {
  return ExcelDataHelper::Instance().GetValue(table, row, column);
}

bool Holds(const std::vector<int>& ids, const std::string& id) { return std::ranges::count(ids, ToInt(id)) > 0; }

}  // namespace

AchieveGroupData::AchieveGroupData(const Values& achieveDataDic, int groupId,
                                   const std::vector<int>& finishedSubAchieve)
    : GroupId(groupId) {
  const std::string row = std::to_string(groupId);
  for (const std::string& reward : ToStrArray2(Cell("AchievementGroup", row, "reward"), '#')) {
    const std::vector<std::string> parts = ToStrArray2(reward, '_');
    // "3_50" becomes the pair 3 and 50; an entry with more or fewer parts is left out.
    if (parts.size() == 2) RewardDatas.push_back({ToInt(parts[0]), ToInt(parts[1])});
  }
  for (const std::string& id : ToStrArray2(Cell("AchievementGroup", row, "task_list"), '#')) {
    const auto number = [&id](const char* column) { return ToInt(Cell("Achievement", id, column)); };
    AchieveData data{id,
                     number("target_type"),
                     number("target_value"),
                     0,
                     number("reward_type"),
                     number("reward_value"),
                     Holds(finishedSubAchieve, id)};
    const auto value = achieveDataDic.find(std::to_string(data.TargetType));
    // Without a value for this type the progress stays at 0.
    if (value != achieveDataDic.end()) data.CurValue = value->second;
    FinishedNum += data.IsFinish;
    AchieveDatas.push_back(std::move(data));
  }
  TotalNum = static_cast<int>(AchieveDatas.size());
}

void AchieveGroupData::Update(const Values& achieveDataDic) {
  for (AchieveData& data : AchieveDatas) {
    const auto value = achieveDataDic.find(std::to_string(data.TargetType));
    // A type that isn't among the new values keeps its old progress.
    if (value == achieveDataDic.end()) continue;
    const int before = std::exchange(data.CurValue, value->second);
    // Just the step over the target counts: with a target of 10, going from 8 to 12 tells it, from
    // 12 to 15 doesn't. During a lesson nothing is sent.
    if (before < data.TargetValue && data.CurValue >= data.TargetValue && !TutorialManager::IsTutorial)
      Fire("Msg_FinishSubAchieve", {data.Id});
  }
}

void AchieveGroupData::Update(const std::vector<int>& finishedSubAchieve) {
  for (AchieveData& data : AchieveDatas) {
    // Skipping what is finished already keeps the count right and the message single when the same
    // list comes twice.
    if (data.IsFinish || !Holds(finishedSubAchieve, data.Id)) continue;
    data.IsFinish = true;
    ++FinishedNum;
    Fire("Msg_FinishSubAchieveReward");
  }
}
