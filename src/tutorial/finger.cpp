#include "tutorial/finger.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/input/input.h"
#include "engine/ui.h"
#include "tutorial/overlay.h"

ENGINE_COMPONENT(Finger);

using engine::Area;

namespace {

constexpr Vec2 kHand{100, 150};    // beside and below its tip, in units
constexpr float kOver = 30;        // units over a thing in the scene
constexpr float kInto = 24;        // units that the tip reaches into a widget
constexpr double kSeconds = 0.9f;  // of one nod
constexpr float kNod = 28;         // units

Ref<Finger> known;

}  // namespace

Ref<Finger> Finger::Shown() { return known && known->target_ ? known : nullptr; }

void Finger::PointAt(Ref<Object> target) {
  known = this;
  if (target != target_) shown_ = Time::Real();
  target_ = target;
  hides_from_ = 0;
  object()->SetActive(true);
}

void Finger::Leave() {
  target_ = nullptr;
  object()->SetActive(false);
}

void Finger::OnLateFrame() {
  if (!target_ || (hides_from_ > 0 && Time::Now() >= hides_from_ && engine::Input::PointerDown())) return Leave();
  const bool seen = InSight(target_);
  Child("Image_touch")->SetActive(seen);
  if (seen) Place(Aim());
}

Area Finger::Aim() const {
  if (target_->Get<engine::Rect>()) return AreaInOverlay(target_);
  const Vec2 at = PointInOverlay(target_->Position());
  return {at, at + Vec2(0, kOver + kInto)};
}

// At the lower right corner; where the screen ends below, from above. Never over the middle of what it shows.
void Finger::Place(const Area& aim) {
  const Vec2 edge = TutorialOverlay()->Get<engine::Rect>()->Size() / 2.f;
  const bool in_scene = !target_->Get<engine::Rect>();
  const bool from_above = in_scene || aim.min.y - kHand.y < -edge.y;
  Vec2 tip{aim.max.x - (in_scene ? 0 : kInto), from_above ? aim.max.y - kInto : aim.min.y + kInto};
  tip.x = std::clamp(tip.x, -edge.x, edge.x - kHand.x);
  tip.y = std::clamp(tip.y, kHand.y - edge.y, edge.y - kHand.y);
  const double nod = std::cos((Time::Real() - shown_) / kSeconds * 2 * std::numbers::pi);
  const Ref<Object> hand = Child("Image_touch/Image_finger");
  Child("Image_touch")->SetLocalPosition({tip, 0});
  hand->SetLocalScale({1, from_above ? -1 : 1, 1});
  hand->SetLocalPosition({0, (from_above ? 1 : -1) * kNod * static_cast<float>(1 - nod) / 2, 0});
}
