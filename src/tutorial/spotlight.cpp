#include "tutorial/spotlight.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "ui/find_widget.h"
#include "ui/finger.h"
#include "ui/overlay.h"

ENGINE_COMPONENT(Spotlight);

namespace {

// Seconds.
constexpr double kPatience = 4;
constexpr double kLongestAnswer = 12;  // after a tap

constexpr int kUnwilling = 10;  // taps beside it

constexpr float kNight = 0.9f, kFlash = 0.6f, kFlashSeconds = 1.2f;
constexpr engine::Area kAroundGuest{{-90, -30}, {90, 210}};  // units, from the feet
constexpr int kOrder = 101;                                  // above the dark

bool Greyed(const Ref<Object>& widget) {
  const Ref<engine::Button> button = widget->Get<engine::Button>();
  return button && !button->Interactable();
}

}  // namespace

void Spotlight::OnCreate() {
  Child("Dark")->GetOrAdd<engine::PointerEvents>()->OnClick([this](const engine::PointerEvent&) {
    ++taps_;
    if (target_) Flash();
  });
}

void Spotlight::On(std::vector<std::string> widgets, float darkness) {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  if (!light) return;
  light->object()->SetActive(true);
  light->darkness_ = darkness;
  engine::KillTweens(light->Child("Dark")->Get<engine::Image>());
  light->Child("Dark")->Get<engine::Image>()->SetAlpha(darkness);
  light->widgets_ = std::move(widgets);
  light->taps_ = 0;
  light->useful_ = Time::Real();
  light->Follow(light->Target());
}

void Spotlight::Anywhere() {
  Cover();
  if (const Ref<Spotlight> light = InOverlay<Spotlight>()) InOverlay<Finger>()->PointAt(light->Child("UnMask"));
}

void Spotlight::OnGuest(Ref<Object> guest) {
  On({}, kNight);
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  if (!light || !guest) return;
  light->Cut(
      {PointInOverlay(guest->Position()) + kAroundGuest.min, PointInOverlay(guest->Position()) + kAroundGuest.max});
  if (const Ref<Object> number = Find("ReceptionBoxBg")) {
    light->raised_ = number->GetOrAdd<engine::Canvas>();
    light->raised_->SetOrder(kOrder);
    light->raised_->SetOverrideSorting(true);
  }
}

bool Spotlight::Tapped() {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  return !light || light->taps_ > 0;
}

void Spotlight::Off() {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  if (!light || !light->object()->Active()) return;
  light->Follow(nullptr);
  light->object()->SetActive(false);
}

bool Spotlight::Useless() {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  return !light || Time::Real() > light->useful_ + kPatience || light->taps_ >= kUnwilling ||
         (light->tried_ > 0 && Time::Real() > light->tried_ + kLongestAnswer);
}

void Spotlight::OnLateFrame() {
  if (widgets_.empty()) return;
  const Ref<Object> target = Target();
  if (target != target_) Follow(target);
  if (!target) return;
  if (const Ref<Finger> finger = InOverlay<Finger>(); finger->Target() != target) finger->PointAt(target);
  if (!Greyed(target)) useful_ = Time::Real();
  const engine::Area area = AreaInOverlay(target);
  Cut(area);
  const Vec2 pointer = engine::Canvas::ScreenToLocal(engine::Input::PointerPosition(), Get<engine::Rect>());
  if (tried_ == 0 && engine::Input::PointerDown() && area.Contains(pointer)) tried_ = Time::Real();
}

// Something grey only when there is nothing better.
Ref<Object> Spotlight::Target() const {
  Ref<Object> grey;
  for (const std::string& name : widgets_) {
    const Ref<Object> widget = FindWidget(name);
    if (!InSight(widget) || !widget->Get<engine::Rect>()) continue;
    if (!Greyed(widget)) return widget;
    if (!grey) grey = widget;
  }
  return grey;
}

void Spotlight::Follow(const Ref<Object>& target) {
  target_ = target;
  tried_ = 0;
  Cut({});
  if (raised_) raised_->SetOverrideSorting(false);
  const Ref<Finger> finger = InOverlay<Finger>();
  if (target)
    finger->PointAt(target);
  else
    finger->Leave();
}

// For a moment it is the only bright place.
void Spotlight::Flash() const {
  const Ref<engine::Image> dark = Child("Dark")->Get<engine::Image>();
  engine::KillTweens(dark);
  dark->SetAlpha(std::max(darkness_, kFlash));
  engine::Tween::Fade(dark, darkness_, kFlashSeconds).Unscaled();
}

void Spotlight::Cut(const engine::Area& hole) {
  Child("UnMask")->SetLocalPosition({hole.Center(), 0});
  Child("UnMask")->Get<engine::Rect>()->SetSize(hole.Size());
}
