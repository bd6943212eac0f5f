/*
 * Runs the ring and the rising number over a character that earns. ShowIncomeBar sends its order
 * as a message, whose listener takes a bar from the pool and calls Start; ShowIncome takes one
 * itself and skips ring and server. Both paths reset the pooled bar in Begin, play as a task over
 * many frames and end in Recycle. Meanwhile OnFrame keeps the bar beside the character, and gives
 * it back when the character is gone.
 */
#include "ui/income_bar.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/copy.h"
#include "frame/object_pool_manager.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/event_progress_bar.h"
#include "ui/widgets.h"

ENGINE_COMPONENT(EventProgressBar);

using engine::Tween;
namespace {

constexpr float kLongestAnswer = 1.5f;  // seconds
constexpr float kAbove = 2.5f;          // metres over the character's feet
// At camera size 16 the ring has scale 12 / 16 = 0.75; from size 24 on it stays at 0.5.
constexpr float kWholeRing = 12;        // metres, half the height of the picture; beyond it rings grow smaller

// Tells apart the bars of one area that wait at the same time: 1 to 99.
int NextIndex() {
  static int index = 0;
  // Runs from 1 to 99, and then 99 % 99 + 1 = 1 again, so 0 never goes out.
  index = index % 99 + 1;
  return index;
}

}  // namespace

void ShowIncomeBar(IncomeBar bar) { Fire("CreateEventProgressBar", {std::make_shared<IncomeBar>(std::move(bar))}); }

void ShowIncome(Ref<Object> over, float amount) {
  if (const auto bar = EventProgressBar::FromPool()) bar->ShowAmount(over, amount);
}

// Empty when the layer or a bar is lacking, so callers must check. The layer is looked up first,
// so that no bar leaves the pool without a parent to go to.
Ref<EventProgressBar> EventProgressBar::FromPool() {
  const Ref<Object> layer = Find("progressBarParent");
  const Ref<Object> bar = layer ? ObjectPoolManager::Instance().GetObject("eventProgressBar") : nullptr;
  if (!bar) return nullptr;
  bar->SetParent(layer, Keep::Local);
  bar->SetSiblingIndex(0);
  bar->SetLocalRotation(engine::kNoTurn);
  bar->SetLocalScale(Vec3(1));
  return bar->Get<EventProgressBar>();
}

void EventProgressBar::Start(const IncomeBar& bar) {
  Begin(bar);
  StartTask(Run());
}

void EventProgressBar::ShowAmount(Ref<Object> over, float amount) {
  Begin({.over = over});
  StartTask(Earn(amount, false));
}

void EventProgressBar::Begin(const IncomeBar& bar) {
  bar_ = bar;
  // Forgets the last user's screen point; if the new one happened to equal it, Follow would not
  // place the bar.
  seen_.reset();
  const Widgets widgets(object());
  const bool special = bar.special || bar.over->Name().find("bunnyGirl") != std::string::npos;
  widgets.Picture("Fill", special ? "service_progress_fuwujindutiao" : "icon_tips_xfdt");
  widgets.Fill("Fill", 0);
  for (const char* hidden : {"Ring", "Amount", "Balloon"}) widgets.Show(hidden, false);
  Follow();
}

void EventProgressBar::OnFrame() {
  if (bar_.over)
    Follow();
  else
    Recycle();
}

void EventProgressBar::Follow() {
  const Ref<engine::Camera> camera = engine::Camera::Main();
  if (!camera) return;
  const Vec3 screen = camera->WorldToScreen(bar_.over->Position() + engine::kUp * kAbove);
  if (std::exchange(seen_, screen) == screen) return;
  const Ref<engine::Rect> layer = object()->Parent()->Get<engine::Rect>();
  object()->SetLocalPosition(Vec3(engine::Canvas::ScreenToLocal(Vec2(screen), layer), 0));
  // From afar rings would cover the tables.
  Child("Ring")->SetLocalScale(Vec3(std::clamp(kWholeRing / camera->Size(), 0.5f, 1.f)));
}

Task EventProgressBar::Run() {
  const Widgets widgets(object());
  widgets.Show("Ring");
  const Ref<engine::Image> ring = widgets.Named("Fill")->Get<engine::Image>();
  // With `seconds` at 2, half a second gives 0.25. At 0 the loop is skipped, so nothing is divided
  // by zero.
  for (float filled = 0; filled < bar_.seconds; filled += Time::Delta()) {
    ring->SetFillAmount(filled / bar_.seconds);
    co_await NextFrame();
  }
  widgets.Show("Ring", false);
  if (bar_.area.empty()) co_return Recycle();

  const bool chips = Row("SceneArea", bar_.area).Text("area_id") == "chip_room";
  // `may_enter` counts in the chip room only, and an empty function is never called, since that
  // would throw.
  const bool comes_in = chips && bar_.may_enter;
  if (comes_in && !bar_.may_enter()) {
    ShowBalloon("icon_tips_zwbz");
    co_await Seconds(0.55f);
    co_return Recycle();
  }
  Ask();
  // An answer that takes longer than this is lost to the bar: it stops listening and goes back
  // without a number.
  for (float waited = 0; !answer_ && waited <= kLongestAnswer; waited += Time::Delta()) co_await NextFrame();
  StopListening();
  if (!answer_) {
    LogInfo("超时区域ID：{}", bar_.area);
    co_return Recycle();
  }
  co_await Earn(*answer_, comes_in);
}

void EventProgressBar::Ask() {
  answer_.reset();
  const int index = NextIndex();
  // Listens before it sends, so no answer slips by. Area and index must both match, because other
  // bars may wait for the same area; the answer holds area, amount and index in this order.
  On("Msg_immediaIncomeSuccess", [this, index](const Values& args) {
    if (!answer_ && args.at(0).ToText() == bar_.area && args.at(2).As<int>() == index) answer_ = args.at(1).As<float>();
  });
  Send({SocketMessage::Net_immediateIncome, bar_.area, std::to_string(index)});
}

// The waits add up to 0.3 + 0.7 + 0.1 = 1.1 seconds, or 0.3 + 0.3 + 0.4 + 0.9 + 0.7 = 2.6 for a
// guest who comes in.
Task EventProgressBar::Earn(float amount, bool comes_in) {
  money_ = Copy("EFF_jueseshouyi", bar_.over);
  co_await Seconds(0.3f);
  const Ref<Object> number = Child("Amount");
  Widgets(object()).Text("Amount", FormatNumber(amount));
  number->SetActive(true);
  number->SetLocalScale(Vec3(0));
  number->Get<engine::Rect>()->SetAnchoredPosition({0, 0});
  Tween::Scale(number, 1, 0.4f);
  Tween::MoveAnchored(number, {0, 100}, 0.4f);
  AudioMannager::Instance().PlaySound("cash_register_1");
  if (comes_in) {
    co_await Seconds(0.3f);
    if (const Ref<Object> chips = Copy("EFF_choumaluoru", object())) Destroy(chips, 1.5f);
    co_await Seconds(0.4f);
    Tween::Scale(number, Vec3(0, 1, 1), 0.1f);
    co_await Seconds(0.9f);
    ShowBalloon("icon_tips_zwzg");
    if (bar_.guest != CustomType::companionGambler) AudioMannager::Instance().PlaySound("get_chips");
  } else {
    co_await Seconds(0.7f);
    Tween::Scale(number, Vec3(0, 1, 1), 0.1f);
  }
  co_await Seconds(comes_in ? 0.7f : 0.1f);
  Recycle();
}

void EventProgressBar::ShowBalloon(const char* picture) {
  const Ref<Object> balloon = Child("Balloon");
  Widgets(balloon).Picture("Icon", picture);
  balloon->SetActive(true);
  balloon->SetLocalScale(Vec3(1));
  Tween::PunchScale(balloon, Vec3(0.2f, 0.2f, 0), 0.5f, 20, 1);
}

// Emptying `bar_` lets go of the character and of what `may_enter` holds. The money effect was
// copied under the character, not under the bar, so it has to be destroyed here.
void EventProgressBar::Recycle() {
  StopListening();
  bar_ = {};
  if (money_) Destroy(money_);
  ObjectPoolManager::Instance().Recycle(object());
}
