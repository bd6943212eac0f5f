/*
 * Fills the main screen and routes the taps on its buttons. OnStart binds texts, bars and
 * visibility to lambdas that read the player's data, so later changes show without an explicit
 * refresh. MainButton objects, which other files can define, enter a common list as they are
 * constructed, and WireButtons ties each entry to the widget of the same name. Some messages and
 * setters only change flags such as task_hint_, which the bound conditions read.
 */
#include "ui/main_screen/ui_main_interface.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/achieve_group_data.h"
#include "player/activity_data.h"
#include "player/buffef_id.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/money.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page_frame.h"
#include "ui/platform/ad_manager.h"

ENGINE_COMPONENT(UiMainInterface);

namespace {

constexpr float kFoldSeconds = 0.3f;

std::shared_ptr<MapData> Map() { return Player().GetCurMapData(); }

bool HasAllManagers() {
  return std::ranges::all_of(kAllManagers, [](ManagerType manager) { return Player().HaveManagerOf(manager); });
}

bool HasReserveGift() {
  // A list that is not there counts as empty, so the gift then passes as not bought.
  const std::vector<int> bought = Player().Activity->ShopBuyList.value_or(std::vector<int>());
  return std::ranges::count(bought, static_cast<int>(BuffefID::ReserveGift)) > 0;
}

void TellNotOpen() { Fire("Msg_Tips", {UIText("FunctionNotOpen")}); }

void Follow(const MainButton::Way& way) {
  // A press handler takes precedence over any page. Otherwise in_activity replaces page on an
  // activity map, if the button has one and ADVersion is off; opened runs only when Page::Open
  // succeeds.
  if (way.press) return way.press();
  const bool activity = !GameConfigs::ADVersion && Map()->IsActivityScene;
  const char* page = way.in_activity && activity ? way.in_activity : way.page;
  if (!Page::Exists(page)) return TellNotOpen();
  if (Page::Open(page, way.given) && way.opened) way.opened();
}

std::vector<MainButton>& Buttons() {
  // A function-local static is built on first use, so MainButton globals in other files can
  // register during static initialisation, whatever the order of the files.
  static std::vector<MainButton> buttons;
  return buttons;
}

}  // namespace

MainButton::MainButton(std::string button, Way way) : button(std::move(button)), way(std::move(way)) {
  Buttons().push_back(*this);
}

const std::vector<MainButton>& MainButton::All() { return Buttons(); }

void UiMainInterface::OnStart() {
  ShowMoney();
  ShowResort();
  ShowBuff();
  ShowPromotion();
  WireButtons();
  Listen();
  ShowWhile("Effects", [] { return PageFrame::OpenCode() == 0 && !PageFrame::Hides("effects"); });
  ShowWhile("Bottom",
            [] { return PageFrame::OpenCode() == 0 && !PageFrame::Hides("bottom") && !Lessons::GuideSpeaks; });
  ShowWhile("Top", [] { return !PageFrame::Hides("top"); });
}

void UiMainInterface::Listen() {
  On("Msg_TutorialTaskTips", [this](const Values&) { TaskHintBox(true, 1); });
  On("Msg_TutorialFirstBusArrive", [this](const Values&) { SetAdButtonIcoIsGray(true); });
  On("Msg_TutorialBuildTwice", [this](const Values&) { new_function_ = true; });
  On("Msg_BunnyGirlCurState", [](const Values& args) {
    const char* lack = args.at(0).As<int>() == 0 ? "HostessesBusy" : "NoGuestRoom";
    Fire("Msg_Tips", {UIText(lack)});
  });
}

void UiMainInterface::ShowMoney() {
  LiveText("greenBackSumText", [] { return CashText(static_cast<float>(ShownMoney(Money::Cash))); });
  LiveText("diamondSumText", [] { return fmt::format("{:.0f}", ShownMoney(Money::Diamonds)); });
  LiveText("goldText", [] { return fmt::format("{:.0f}", ShownMoney(Money::Gold)); });
}

void UiMainInterface::ShowResort() {
  LiveText("amText", [] { return AMTime(Player().m_curHour, Player().m_curMinute); });
  LiveText("hourlyEarningsText", [] { return DayEarningsText(Map()->TotalIncome - Map()->EmployeePay); });
  LiveText("oxygenText", [] {
    const int used = Map()->OxygenNum, all = Map()->MaxOxygenNum;
    // The count turns orange from 90 percent on, rounded down: of 45 the limit is 40.5, cut to 40,
    // so 40/45 is orange already.
    return Share(used, all, used >= static_cast<int>(0.9 * all));
  });
}

void UiMainInterface::ShowBuff() {
  const auto left = [] { return static_cast<int>(Map()->ADDoubleBuffData.Seconds()); };
  ShowWhile("bufRtTf", [left] { return left() > 0; });
  LiveText("bufTimeText", [left] {
    // 125 seconds give 2 minutes and 5 seconds, 02:05; 3720 seconds give 62 minutes, shown as
    // hours and minutes, 01:02.
    const int minutes = left() / 60;
    return minutes < 60 ? fmt::format("{:02}:{:02}", minutes, left() % 60)
                        : fmt::format("{:02}:{:02}", minutes / 60, minutes % 60);
  });
}

void UiMainInterface::ShowPromotion() {
  const auto left = [] { return Player().Today->PromotionRemainTime; };
  ShowWhile("jindu", [left] { return left() > 0; });
  LiveFill("jindu", [left] { return left() / 3600; });
  LiveText("salesPromotionText", [left] {
    const std::string step = std::to_string(Player().Today->PromotionTimes);
    return left() > 0 ? "+" + Row("ActivityPromo", step).Text("value") + "%" : "";
  });
}

std::string UiMainInterface::DayEarningsText(float val) {
  return fmt::format("<color={}>{}{}</color>", val >= 0 ? "#5EFF44" : "#FE5252", CashText(val, true),
                     UIText("everyDayText"));
}

std::string UiMainInterface::AMTime(int hour, int minute) {
  // Hour 0 becomes (0 + 11) % 12 + 1 = 12 and hour 13 becomes (13 + 11) % 12 + 1 = 1. Noon counts
  // as PM.
  return fmt::format("{:02}:{:02}  {}", (hour + 11) % 12 + 1, minute, hour < 12 ? "AM" : "PM");
}

std::string UiMainInterface::Share(int used, int all, bool low) {
  return fmt::format("<color={}>{}</color>/{}", low ? "#ff8827" : "#ffffff", used, all);
}

void UiMainInterface::WireButtons() {
  Press("SelectMapButton3", TellNotOpen);  // "Soon": announces that more will come
  for (const MainButton& one : MainButton::All()) {
    // The handler keeps a reference into the static list, so no MainButton may be constructed
    // after this point: growing the vector could move its elements.
    Press(one.button, [&way = one.way] { Follow(way); });
    if (one.way.news) Widgets(Named(one.button)).ShowWhile("RedDot", one.way.news);
    if (one.way.shown) ShowWhile(one.button, one.way.shown);
  }
  ShowWhile("managerBoxEffectRt", [] { return !HasAllManagers(); });
  ShowWhile("rapidChangeEffectRt", [] { return !HasReserveGift(); });
  Press("FunctionSelect", [this] { FoldFunctions(); });
  // Unfolding only covers this hint, which returns once the bar is folded, while FoldFunctions
  // clears new_function_ on unfolding.
  ShowWhile("taskHintImage", [this] { return task_hint_ && !unfolded_; });  // where the bar would be
  ShowWhile("newFunctionPrompt", [this] { return new_function_ && !unfolded_; });
}

void UiMainInterface::Press(const std::string& name, std::function<void()> call) {
  const Ref<Object> object = Named(name);
  if (!object) return;
  object->Get<engine::Button>()->OnClick([call = std::move(call)] {
    // Checked at each tap, not when the button is wired; a tap that fails here is dropped without
    // the click sound.
    if (!ServiceUpManage::instance->isKeyDown || PageFrame::OpenCode() != 0) return;
    AudioMannager::Instance().ButtonClick();
    call();
  });
}

void UiMainInterface::FoldFunctions() {
  unfolded_ = !unfolded_;
  if (unfolded_) new_function_ = false;  // seen
  const Ref<Object> bar = Named("functionParent");
  const float height = bar->Get<engine::Rect>()->Size().y;
  // The bar moves to its own height plus 10, so to 110 for a height of 100, and back to 0 when
  // folded. unfolded_ has flipped already and names the target state.
  engine::Tween::MoveAnchored(bar, {0, unfolded_ ? height + 10 : 0}, kFoldSeconds);
  engine::Tween::Rotate(Named("FunctionSelect")->Find("ico"), {0, 0, unfolded_ ? 180 : 0}, kFoldSeconds);
}

void UiMainInterface::SetRedDotActive(bool isActive, int type) {
  Widgets(Named(type == 0 ? "TaskButton" : "FacilitiesButton")).Show("RedDot", isActive);
}

void UiMainInterface::TaskHintBox(bool isActive, int hintType) {
  // Only the flag changes here; the condition bound in WireButtons shows or hides the bubble. When
  // it is hidden the old text stays.
  task_hint_ = isActive;
  if (isActive) Text("newTask", UIText(hintType == 0 ? "newTask" : "TasksToDo"));
}

void UiMainInterface::SetAdButtonIcoIsGray(bool isGray) { Enable("adButton", isGray); }
