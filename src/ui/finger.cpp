/*
 * Shows an animated hand that points at a widget or at a thing in the scene. PointAt sets the
 * target, and OnLateFrame then places the hand anew in each frame until Leave, or a tap when that
 * was asked for. The Pointing functions are the way in for other code; they reach the finger
 * through `known`, the last one that pointed. Spotlight calls the finger directly, so both share
 * the same target.
 */
#include "ui/finger.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "player/global_data_manater.h"
#include "ui/overlay.h"
#include "world/camera_controller.h"

ENGINE_COMPONENT(Finger);

using engine::Area;
using engine::Tween;

namespace {

// In units.
constexpr Vec2 kHand{100, 180};  // beside and below its tip
constexpr float kOver = 64;      // a thing in the scene
constexpr float kInto = 24;      // a widget
constexpr Area kNowhere{Vec2(-1e6f), Vec2(-1e6f)};

constexpr float kSeconds = 0.5f;
constexpr float kCameraSize = 15;  // half the height that it sees of the scene, in metres

Ref<Finger> known;

// Hides the finger first, so a missing target or another map leaves none showing. True means that
// Finger::Shown() now gives this finger.
bool PointAt(const Ref<Object>& target) {
  Pointing::HideFinger();
  const Ref<Finger> finger = target && Player().IsFirstMap() ? InOverlay<Finger>() : nullptr;
  if (finger) finger->PointAt(target);
  return static_cast<bool>(finger);
}

}  // namespace

Ref<Finger> Finger::Shown() { return known && known->target_ ? known : nullptr; }

void Finger::OnCreate() {
  const Ref<Object> light = Child("Image_touch/Image_light");
  Tween::Scale(light, 1.5f, kSeconds).Loops(-1).Unscaled();
  Tween::Fade(light->Get<engine::Graphic>(), 0, kSeconds).Loops(-1).Unscaled();
  Tween::MoveLocal(Child("Image_touch/Hand/Image_finger"), Vec3(0), kSeconds).Loops(-1).Unscaled();
}

void Finger::PointAt(Ref<Object> target) {
  known = this;
  target_ = target;
  // Hiding by tap has to be asked for anew with each target, and the zero in looks_at_ makes the
  // next frame check for a page above.
  hides_from_ = looks_at_ = 0;
  object()->SetActive(true);
}

void Finger::Leave() {
  target_ = nullptr;
  object()->SetActive(false);
}

void Finger::OnLateFrame() {
  // A tap before hides_from_ doesn't count.
  if (!target_ || (hides_from_ > 0 && Time::Now() >= hides_from_ && engine::Input::PointerDown())) return Leave();
  // Whether a page covers the target is looked up once in kLook seconds and remembered in between.
  if (Time::Real() >= looks_at_) {
    looks_at_ = Time::Real() + kLook;
    covered_ = static_cast<bool>(PageOver(target_));
  }
  const Area aim = target_->ActiveInScene() && !covered_ ? Aim() : kNowhere;
  const Vec2 edge = TutorialOverlay()->Get<engine::Rect>()->Size() / 2.f;
  const bool seen = Area{-edge, edge}.Contains(aim.Center());
  // Just the picture is switched off. The target is kept, so the hand returns when it comes back
  // into view.
  Child("Image_touch")->SetActive(seen);
  if (seen) Place(aim);
}

Area Finger::Aim() const {
  if (target_->Get<engine::Rect>()) return AreaInOverlay(target_);
  const Vec2 at = PointInOverlay(target_->Position());
  // An area without width, 88 units high. Place takes 24 off its top, which puts the tip 64 above
  // the point.
  return {at, at + Vec2(0, kOver + kInto)};
}

// At the lower right corner; where the screen ends there, at the other side. Never over the middle of what it shows.
void Finger::Place(const Area& aim) {
  const Vec2 edge = TutorialOverlay()->Get<engine::Rect>()->Size() / 2.f;
  const bool in_scene = !target_->Get<engine::Rect>();
  // With the lower edge at -640 and a widget whose lower side is at -500, the hand would reach
  // down to -500 + 24 - 180 = -656, so it comes from above.
  const bool from_above = in_scene || aim.min.y + kInto - kHand.y < -edge.y;
  // Likewise at the right: with the edge at 360 and the widget's side at 300, 300 - 24 + 100 = 376
  // is too far, and the hand comes from the left.
  const bool from_left = !in_scene && aim.max.x - kInto + kHand.x > edge.x;
  const float into = in_scene ? 0 : kInto;
  const Vec2 tip{from_left ? aim.min.x + into : aim.max.x - into, from_above ? aim.max.y - kInto : aim.min.y + kInto};
  // The middle of a large widget may be in view while its corner isn't; the tip then stays at the
  // edge of the screen.
  Child("Image_touch")->SetLocalPosition({glm::clamp(tip, -edge, edge), 0});
  // A scale of -1 mirrors the hand about its tip, so one picture serves all four corners.
  Child("Image_touch/Hand")->SetLocalScale({from_left ? -1 : 1, from_above ? -1 : 1, 1});
}

void Pointing::ShowFinger(Ref<Object> uiItem, bool autoHide) {
  // Shown() can't be empty here, as PointAt has just set its target.
  if (PointAt(uiItem) && autoHide) Finger::Shown()->HideByTap();
}

void Pointing::ShowFingerOnModel(Ref<Object> model) {
  if (PointAt(model) && CameraController::Instance)
    CameraController::Instance->SetTargetPos(model->Position(), kCameraSize, nullptr, true);
}

void Pointing::HideFinger() {
  if (const Ref<Finger> finger = Finger::Shown()) finger->Leave();
}

bool Pointing::IsShowingFinger() { return static_cast<bool>(Finger::Shown()); }
