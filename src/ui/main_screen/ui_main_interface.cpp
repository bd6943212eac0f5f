#include "ui/main_screen/ui_main_interface.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "scene/money.h"
#include "scene/service_up_manage.h"
#include "ui/achieve_group_data.h"
#include "ui/page_frame.h"
#include "ui/sprites.h"

ENGINE_COMPONENT(UiMainInterface);

namespace {

constexpr float kFoldSeconds = 0.3f;

GlobalDataManater& Player() { return GlobalDataManater::Instance(); }
std::shared_ptr<MapData> Map() { return Player().GetCurMapData(); }

// What a button opens. Pages that don't exist yet say so.
struct Way {
  const char* button;
  const char* page;
  Values given = {};
};
const Way kWays[] = {
    {"StoreButton", "Shop", {false}},
    {"buyIcoButton", "Shop", {false}},
    {"RapidChangeButton", "Shop", {false, 1100, 0}},  // scrolls from there to there
    {"AllGiftButton", "Shop", {false, 0, 1650}},
    {"Stars", "AccomplishTaskPage"},
    {"LuckyWheelrButton", "RotaryTable"},
    {"SettingButton", "androidSettingPlanePage"},
    {"CardButton", "CardView"},
    {"SelectMapButton", "selectmapproperty"},
    {"SelectMapButton1", "roulette"},
    {"SelectMapButton2", "goldReservesPage"},
    {"StatisticsButton", "facilitiesManagement", {true, ""}},
    {"FacilitiesButton", "facilitiesManagement", {false, ""}},
    {"TaskButton", "taskmanagement"},
    {"HandlerButton", "recruitingManagerPage"},
    {"VipButton", "VipPurchaseInterface"},
    {"SalesPromotionButton", "SalesPromotion"},
};

void TellNotOpen() { MsgDispatcher::GetInstance().Fire("Msg_Tips", {UIText("FunctionNotOpen")}); }

struct News {
  std::string button;
  std::function<bool()> test;
};
std::vector<News>& AllNews() {
  static std::vector<News> news;
  return news;
}

bool AchievementReady() {
  const AchieveGroupData& group = Map()->CurAchieveGroup();
  if (group.IsFinished || group.AchieveDatas.empty()) return false;
  const auto reached = [](const AchieveData& one) { return !one.IsFinish && one.CurValue >= one.TargetValue; };
  return std::ranges::any_of(group.AchieveDatas, reached) ||
         std::ranges::all_of(group.AchieveDatas, &AchieveData::IsFinish);
}
const MainButtonNews kAchievements("Stars", AchievementReady);

}  // namespace

MainButtonNews::MainButtonNews(std::string button, std::function<bool()> test) {
  AllNews().push_back({std::move(button), std::move(test)});
}

void UiMainInterface::OnStart() {
  ShowMoney();
  ShowResort();
  ShowBuff();
  WireButtons();
  for (const News& news : AllNews()) Widgets(Named(news.button)).ShowWhile("RedDot", news.test);
  ShowWhile("Effects", [] { return !PageFrame::Hides("effects"); });
  ShowWhile("Bottom", [] { return PageFrame::OpenCode() == 0 && !PageFrame::Hides("bottom"); });
  ShowWhile("Top", [] { return !PageFrame::Hides("top"); });
}

void UiMainInterface::ShowMoney() {
  LiveText("greenBackSumText", [] { return CashText(static_cast<float>(ShownMoney(Money::Cash))); });
  LiveText("diamondSumText", [] { return fmt::format("{:.0f}", ShownMoney(Money::Diamonds)); });
  LiveText("goldText", [] { return fmt::format("{:.0f}", ShownMoney(Money::Gold)); });
}

void UiMainInterface::ShowResort() {
  LiveText("amText", [] { return AMTime(Player().CurHour(), Player().CurMinute()); });
  LiveText("hourlyEarningsText", [] { return DayEarningsText(Map()->TotalIncome - Map()->EmployeePay); });
  LiveText("oxygenText", [] {
    const int used = Map()->OxygenNum, all = Map()->MaxOxygenNum;
    return Share(used, all, used >= static_cast<int>(0.9 * all));
  });
}

void UiMainInterface::ShowBuff() {
  const auto left = [] { return static_cast<int>(Map()->ADDoubleBuffData.Seconds); };
  ShowWhile("bufRtTf", [left] { return left() > 0; });
  LiveText("bufTimeText", [left] {
    const int minutes = left() / 60;
    return minutes < 60 ? fmt::format("{:02}:{:02}", minutes, left() % 60)
                        : fmt::format("{:02}:{:02}", minutes / 60, minutes % 60);
  });
}

std::string UiMainInterface::DayEarningsText(float val) {
  return fmt::format("<color={}>{}{}</color>", val >= 0 ? "#5EFF44" : "#FE5252", CashText(val, true),
                     UIText("everyDayText"));
}

std::string UiMainInterface::AMTime(int hour, int minute) {
  return fmt::format("{:02}:{:02}  {}", (hour + 11) % 12 + 1, minute, hour < 12 ? "AM" : "PM");
}

std::string UiMainInterface::Share(int used, int all, bool low) {
  return fmt::format("<color={}>{}</color>/{}", low ? "#ff8827" : "#ffffff", used, all);
}

void UiMainInterface::WireButtons() {
  for (const Way& way : kWays)
    Press(way.button, [&way] {
      if (!Page::Exists(way.page)) return TellNotOpen();
      Page::Open(way.page, way.given);
    });
  Press("SelectMapButton3", TellNotOpen);
  Press("FunctionSelect", [this] { FoldFunctions(); });
}

void UiMainInterface::Press(const std::string& name, std::function<void()> call) {
  const Ref<Object> object = Named(name);
  if (!object) return;
  object->Get<engine::Button>()->OnClick([call = std::move(call)] {
    if (!ServiceUpManage::instance->isKeyDown || PageFrame::OpenCode() != 0) return;
    AudioMannager::Instance().ButtonClick();
    call();
  });
}

void UiMainInterface::FoldFunctions() {
  unfolded_ = !unfolded_;
  const Ref<Object> bar = Named("functionParent");
  const float height = bar->Get<engine::Rect>()->Size().y;
  engine::Tween::MoveAnchored(bar, {0, unfolded_ ? height + 10 : 0}, kFoldSeconds);
  engine::Tween::Rotate(Named("FunctionSelect")->Find("ico"), {0, 0, unfolded_ ? 180 : 0}, kFoldSeconds);
}

void UiMainInterface::SetRedDotActive(bool isActive, int type) {
  Widgets(Named(type == 0 ? "TaskButton" : "FacilitiesButton")).Show("RedDot", isActive);
}

void UiMainInterface::TaskHintBox(bool isActive, int hintType) {
  Show("taskHintImage", isActive);
  if (isActive) Text("newTask", UIText(hintType == 0 ? "newTask" : "toBeCompleted"));
}

void UiMainInterface::SetAdButtonIcoIsGray(bool isGray) { Enable("adButton", isGray); }
