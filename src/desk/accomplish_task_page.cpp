/*
 * Shows the current map's achievement group and lets the player claim single achievements, then
 * the reward of the whole group. Three data messages lead to Refill, which draws in place through
 * ShowGroup or, when another group has become current, starts TurnOver to slide it in. The id in
 * shown_ tells these cases apart, and turning_ holds back redraws during the slide. Claims send a
 * request and let the reward fly when it is granted; the rows themselves follow from the messages.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "player/achieve_group_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"

namespace {

AchieveGroupData& Group() { return Player().GetCurMapData()->CurAchieveGroup(); }

// Reaching the target exactly is enough: 10 of 10 can be claimed, 9 of 10 can't.
bool Claimable(const AchieveData& data) { return !data.IsFinish && data.CurValue >= data.TargetValue; }

std::string Picture(int rewardType) {
  // Indexed by the number of the Money value that RewardMoney yields, so 0, 1 and 2 pick these in
  // turn and a change to that enum has to be followed here.
  static constexpr const char* kPictures[] = {"icon_ty_sjjm_xhqb", "icon_ty_zs", "exchangemall_store_icon_gold_01"};
  return kPictures[static_cast<int>(RewardMoney(rewardType))];
}

bool MapHasAchievements() { return bool{Row::With("AchievementGroup", {{"scene_id", Player().m_mapId}})}; }

bool AchievementReady() {
  const AchieveGroupData& group = Group();
  // The test for an empty list must come first, because all_of is true of an empty list and would
  // report news where there is nothing to claim.
  if (group.IsFinished || group.AchieveDatas.empty()) return false;
  // Either a single achievement can be claimed, or all are finished and the group's own reward is
  // left to take.
  return std::ranges::any_of(group.AchieveDatas, Claimable) ||
         std::ranges::all_of(group.AchieveDatas, &AchieveData::IsFinish);
}
const MainButton kButton("Stars",
                         {.page = "AccomplishTaskPage", .news = AchievementReady, .shown = MapHasAchievements});

}  // namespace

// The group of achievements that the player works on in this map.
class AccomplishTaskPage final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] { Close(); });
    Click("getButton", [this] { ClaimGroup(); });
    for (const char* news : {"Msg_UpdateAchieveData", "Msg_FinishSubAchieveReward", "Msg_FinishAchieveGroup"})
      On(news, [this](const Values&) { Refill(); });
    Refill();
    // Stays visible until the list is scrolled to its end; the margin of 0.01 lets a small
    // remainder count as the end.
    ShowWhile("more", [list = Named("Achievements")->GetInParents<engine::ScrollView>()] {
      return list->NormalizedPosition().y > 0.01f;
    });
    engine::Tween::MoveLocalY(Named("more"), Named("more")->LocalPosition().y - 6, 0.3f).Loops(-1, engine::Loop::YoYo);
  }

 private:
  // The finished group leaves to the left, the next one comes from the right.
  Task TurnOver() {
    constexpr float kWay = 1000, kSeconds = 0.3f;
    const Ref<Object> rows = Named("Achievements");
    // Read once, before anything moves, as both slides are reckoned from this resting place: with
    // x = 0 the old rows go from 0 to -1000 and the new ones from 1000 to 0.
    const float x = rows->LocalPosition().x;
    const auto slide = [rows](float from, float to) {
      // A tween still under way would go on writing the position that is set next.
      engine::KillTweens(rows);
      rows->SetLocalPosition({from, rows->LocalPosition().y, 0});
      engine::Tween::MoveLocalX(rows, to, kSeconds).Unscaled();
    };
    slide(x, x - kWay);
    co_await RealSeconds(kSeconds);
    // With 0 here ShowGroup sorts the rows afresh, whichever group is current after the wait.
    shown_ = 0;
    ShowGroup();
    slide(x + kWay, x);
    co_await RealSeconds(kSeconds);
    // Stops the slide and puts the rows exactly at x, even if the wait ended a little before the
    // tween.
    slide(x, x);
    // Has to be cleared before Refill, which returns at once while it is set. That call catches up
    // on messages that came during the slide, and may start the next turn.
    turning_ = false;
    Refill();
  }

  // What changes while the groups turn over is shown when they are in place.
  void Refill() {
    if (turning_) return;
    // A shown_ of 0 means that nothing has been drawn yet, so the first group appears without a
    // slide.
    turning_ = shown_ != 0 && shown_ != Group().GroupId;
    if (turning_)
      StartTask(TurnOver());
    else
      ShowGroup();
  }

  void ShowGroup() {
    const AchieveGroupData& group = Group();
    const std::string& language = LocalizationManager::Instance().LanguageName();
    const Row row = Row::With("AchievementGroup", {{"group_id", std::to_string(group.GroupId)}});
    const bool all = group.FinishedNum >= group.TotalNum;
    Text("targetTitleText", row.Text(language));
    Text("groupProgress", fmt::format("({}/{})", group.FinishedNum, group.TotalNum));
    // The max keeps a group with a total of 0 from dividing by zero.
    const float share = static_cast<float>(group.FinishedNum) / static_cast<float>(std::max(1, group.TotalNum));
    Fill("progressBarState", share);
    // The liquid starts at 0.12 instead of empty: 2 of 5 gives a share of 0.4 and a level of 0.12
    // + 0.88 × 0.4 = 0.472.
    Fill("liquid", std::lerp(0.12f, 1.f, share));
    Show("getButton", all);
    Show("stateText", !all);
    // Once the group's reward is taken the button stays in view, but can't be pressed and reads as
    // completed.
    Enable("getButton", !group.IsFinished);
    Text("getButton", UIText(group.IsFinished ? "completed" : "receive"));
    List("Rewards", "RewardFigure", group.RewardDatas, [](const Widgets& slot, const RewardData& reward) {
      slot.Picture("ico", ::Picture(reward.Type));
      slot.Text("Text", ShortNumber(reward.value));
    });

    // Sorting waits for a change of group, so rows keep their places while the player claims them.
    // The order holds places in AchieveDatas, not ids, and so relies on that list keeping its
    // length and order within a group. If places 1 and 3 of four can be claimed, it becomes 1, 3,
    // 0, 2.
    if (std::exchange(shown_, group.GroupId) != group.GroupId) {
      order_.resize(group.AchieveDatas.size());
      std::iota(order_.begin(), order_.end(), 0);
      std::ranges::stable_partition(order_, [&](size_t place) { return Claimable(group.AchieveDatas[place]); });
    }
    List("Achievements", "AccomplishTaskItem", order_,
         [&](const Widgets& item, size_t place) { FillRow(item, group.AchieveDatas[place]); });
  }

  void FillRow(const Widgets& item, const AchieveData& data) {
    const std::string& language = LocalizationManager::Instance().LanguageName();
    const Row row("Achievement", data.Id);
    // The target alone decides on the short form, so both numbers of a row look alike: with a
    // target of 20000, a value of 500 goes through ShortNumber too.
    const auto number = [&](int value) { return data.TargetValue > 9999 ? ShortNumber(value) : std::to_string(value); };
    item.Picture("icoImg", row.Text("icon"));
    item.Text("presentation", row.Text("dec_" + language));
    // Progress beyond the target is cut off, so 12 of 10 reads as 10/10.
    item.Text("valText",
              fmt::format("( {}/{} )", number(std::min(data.CurValue, data.TargetValue)), number(data.TargetValue)));
    item.Fill("progressBar", static_cast<float>(data.CurValue) / static_cast<float>(std::max(1, data.TargetValue)));
    item.Picture("rewardIco", ::Picture(data.RewardType));
    item.Text("numberOfReward", Sum(data.RewardValue));
    item.Show("getButton", !data.IsFinish);
    item.Show("accomplishIcoRt", data.IsFinish);
    item.Enable("getButton", Claimable(data));
    // The id and the money are copied, because the click comes after the reference to data has
    // ended.
    item.Click("getButton", [this, item, id = data.Id, money = RewardMoney(data.RewardType)] {
      if (Awaiting(SocketMessage::Net_SubAchieveReward)) return;
      Send({SocketMessage::Net_SubAchieveReward, id}, this, [item, money](bool granted) {
        if (!granted) return;
        FlyReward(money, item.Named("rewardIco"));
        engine::Tween::PunchScale(item.Named("accomplishIcoRt"), Vec3(0.4f), 0.3f);
      });
    });
  }

  void ClaimGroup() {
    if (Awaiting(SocketMessage::Net_AchieveGroupReward)) return;
    Send({SocketMessage::Net_AchieveGroupReward, std::to_string(Group().GroupId)}, this,
         [this, rewards = Group().RewardDatas](bool granted) {
           if (!granted) return;
           for (const RewardData& reward : rewards) FlyReward(RewardMoney(reward.Type), Named("getButton"));
         });
  }

  int shown_ = 0;  // the group
  bool turning_ = false;
  std::vector<size_t> order_;  // of its achievements: those that could be claimed when it was first shown come first
};
ENGINE_COMPONENT(AccomplishTaskPage);
