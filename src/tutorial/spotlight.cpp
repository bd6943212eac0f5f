/*
 * Covers the screen in the overlay and leaves a hole over one widget, with the finger pointing at
 * it. The static methods set up the one Spotlight there is, and On resets what the previous use
 * left. From then on OnLateFrame looks for the best target in each frame, moves the hole with it
 * and notes when it was usable and first tapped. Useless judges by these notes whether waiting
 * still makes sense, and Tapped by the taps on the dark. Without an overlay both return true, so
 * whoever waits for them isn't held up.
 */
#include "tutorial/spotlight.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "player/socket_manager.h"
#include "ui/find_widget.h"
#include "ui/finger.h"
#include "ui/overlay.h"
#include "ui/page_frame.h"

ENGINE_COMPONENT(Spotlight);

namespace {

// Seconds.
constexpr double kPatience = 4;
constexpr double kLongestAnswer = 12;  // after a tap

constexpr int kUnwilling = 10;  // taps beside it

constexpr float kFlash = 0.6f, kFlashSeconds = 1.2f;
constexpr float kWaist = 50;  // units above the feet
constexpr int kOrder = 101;   // above the dark

bool Greyed(const Ref<Object>& widget) {
  const Ref<engine::Button> button = widget->Get<engine::Button>();
  return button && !button->Interactable();
}

}  // namespace

void Spotlight::OnCreate() {
  Child("Dark")->GetOrAdd<engine::PointerEvents>()->OnClick([this](const engine::PointerEvent&) {
    // Taps made while the connection is away aren't held against the player, but the flash still
    // answers them.
    if (!SocketManager::Away()) ++taps_;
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
  light->guest_ = nullptr;
  light->taps_ = 0;
  light->tried_ = 0;
  // Starts the patience now, so widgets have four seconds to come into sight.
  light->useful_ = Time::Real();
  // Done at once, as OnLateFrame follows just a change of target. With no widgets this closes the
  // hole and sends the finger away.
  light->Follow(light->Target());
}

void Spotlight::Anywhere(Ref<Object> sign) {
  // Has to come first, as it makes the finger leave. Afterwards the empty widget list keeps
  // OnLateFrame from moving it again.
  Cover();
  if (const Ref<Spotlight> light = InOverlay<Spotlight>())
    InOverlay<Finger>()->PointAt(sign ? sign : light->Child("UnMask"));
}

void Spotlight::OnGuest(Ref<Object> guest) {
  // Before guest_ is set, as On clears it.
  Cover();
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  if (!light || !guest) return;
  light->guest_ = guest;
  if (const Ref<Object> number = Find("ReceptionBoxBg")) {
    light->raised_ = number->GetOrAdd<engine::Canvas>();
    // Lifts the number over the dark; Follow gives its own sorting up again at the next change.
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
  // True after 4 seconds without a usable target, at 10 taps beside it, or when 12 seconds after
  // the first tap on it the light is still on.
  return !light || Time::Real() > light->useful_ + kPatience || light->taps_ >= kUnwilling ||
         (light->tried_ > 0 && Time::Real() > light->tried_ + kLongestAnswer);
}

void Spotlight::OnLateFrame() {
  // Moves both clocks along, so the waiting starts afresh once the connection is back.
  if (SocketManager::Away()) {
    useful_ = Time::Real();
    if (tried_ > 0) tried_ = Time::Real();
  }
  Child("Night")->SetActive(static_cast<bool>(guest_));
  if (guest_) Child("Night")->SetLocalPosition({PointInOverlay(guest_->Position()) + Vec2(0, kWaist), 0});
  if (widgets_.empty()) return;
  const Ref<Object> target = Target();
  if (target != target_) Follow(target);
  if (!target) return;
  // Something else may have taken the finger in the meantime.
  if (const Ref<Finger> finger = InOverlay<Finger>(); finger->Target() != target) finger->PointAt(target);
  // A grey target keeps its hole and finger, but lets the patience run out.
  if (!Greyed(target)) useful_ = Time::Real();
  const engine::Area area = AreaInOverlay(target);
  Cut(area);
  const Vec2 pointer = engine::Canvas::ScreenToLocal(engine::Input::PointerPosition(), Get<engine::Rect>());
  // Keeps the first tap; later ones don't lengthen the wait for an answer.
  if (tried_ == 0 && engine::Input::PointerDown() && area.Contains(pointer)) tried_ = Time::Real();
}

// Something grey, or the cross of what lies over it, only when there is nothing better.
Ref<Object> Spotlight::Target() const {
  Ref<Object> other;
  for (const std::string& name : widgets_) {
    const Ref<Object> widget = FindWidget(name);
    if (!widget || !widget->ActiveInScene() || !widget->Get<engine::Rect>()) continue;
    const Ref<Object> over = PageOver(widget);
    if (!over && !Greyed(widget)) return widget;
    const Ref<PageFrame> frame = over ? over->Get<PageFrame>() : nullptr;
    // The first second-best found is kept: the cross of the page above, or the grey widget itself
    // when nothing lies over it. A page without a frame offers nothing to tap, so the search goes
    // on.
    if (!other) other = frame ? frame->Cross() : over ? nullptr : widget;
  }
  return other;
}

void Spotlight::Follow(const Ref<Object>& target) {
  target_ = target;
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
  // Starts from at least 0.6, so that even an invisible cover shows, and fades back to the
  // darkness that On was given.
  dark->SetAlpha(std::max(darkness_, kFlash));
  engine::Tween::Fade(dark, darkness_, kFlashSeconds).Unscaled();
}

void Spotlight::Cut(const engine::Area& hole) {
  Child("UnMask")->SetLocalPosition({hole.Center(), 0});
  Child("UnMask")->Get<engine::Rect>()->SetSize(hole.Size());
}
