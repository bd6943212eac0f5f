/*
 * Moves a content rectangle within its parent by drag, wheel, momentum and spring. A drag moves
 * the content at once and adds up in pulled_, while the wheel only adds to wheel_. OnLateFrame
 * then plays out the wheel, turns the pull into a velocity while the drag lasts, or glides once it
 * has ended. Last it compares the position with the one told before and calls the handlers if it
 * differs.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/mask.h"

namespace engine {

ENGINE_COMPONENT(ScrollView);

namespace {
constexpr float kUnitsPerNotch = 180;  // about a row
constexpr float kWheelSpeed = 14;      // parts of the way a second
constexpr float kSlowing = 0.135f;     // part of the speed left after a second
constexpr float kSpringBack = 0.1f;    // seconds
constexpr float kStretchiness = 0.5f;  // of a drag beyond the ends
}  // namespace

void ScrollView::Fields(engine::Fields& f) {
  f("content", content_);
  f("horizontal", horizontal_);
  f("vertical", vertical_);
  f("elastic", elastic_);
}

void ScrollView::OnCreate() {
  PointerTarget::OnCreate();
  // Content that is already set wins over both names, and the one inside a viewport over a direct
  // child.
  if (Ref<Object> child = object()->Find("Viewport/Content"); !content_ && child) content_ = child->Get<Rect>();
  if (Ref<Object> child = object()->Find("Content"); !content_ && child) content_ = child->Get<Rect>();
  if (content_) {
    SetContent(content_);
  } else {
    LogWarning("{}: there is no Content to scroll", Where("OnCreate"));
  }
}

void ScrollView::SetContent(Ref<Rect> content) {
  content_ = content;
  if (!content_) return;
  content_->object()->Parent()->GetOrAdd<Mask>();
  for (int axis = 0; axis < 2; ++axis)
    if (Moves(axis)) Hang(axis);
  // Counts as told, so that hanging the content doesn't itself call the handlers.
  told_ = NormalizedPosition();
}

void ScrollView::Hang(int axis) {
  // The start is the left or, as y points up, the top. With anchors and pivot on that edge,
  // content that grows does so away from it.
  const float start = axis == 0 ? 0 : 1;
  Vec2 min = content_->AnchorMin(), max = content_->AnchorMax(), pivot = content_->Pivot();
  Vec2 at = content_->AnchoredPosition();
  min[axis] = max[axis] = pivot[axis] = start;
  at[axis] = 0;
  content_->SetAnchors(min, max);
  content_->SetPivot(pivot);
  content_->SetAnchoredPosition(at);
}

float ScrollView::Span::Beyond() const {
  // Content from 10 to 500 over a view from 0 to 400 must move by -10. This relies on content at
  // least as long as the view, which SpanOf sees to.
  if (content_min > view_min) return view_min - content_min;
  return content_max < view_max ? view_max - content_max : 0;
}

Rect* ScrollView::View() const { return content_ ? Rect::Of(content_->object()->Parent()) : nullptr; }

ScrollView::Span ScrollView::SpanOf(int axis) const {
  const Area view = View()->Area();
  const Area area = content_->Area();
  const float at = content_->LocalPosition()[axis], scale = content_->object()->LocalScale()[axis];
  Span span{view.min[axis], view.max[axis], at + area.min[axis] * scale, at + area.max[axis] * scale};
  // Content 100 high with its pivot at the top of a 400 high view has 300 to spare: content_min
  // drops by 300 and content_max stays. Nothing is hidden then, and Beyond leads short content
  // back to its pivot's end.
  if (const float spare = -span.Hidden(); spare > 0) {  // as if it filled the view
    span.content_min -= spare * content_->Pivot()[axis];
    span.content_max += spare * (1 - content_->Pivot()[axis]);
  }
  return span;
}

Vec2 ScrollView::NormalizedPosition() const {
  Vec2 position(1, 0);
  if (!View()) return position;
  for (int axis = 0; axis < 2; ++axis) {
    const Span span = SpanOf(axis);
    // Below the threshold the axis keeps its end value, which also avoids dividing by almost
    // nothing.
    if (span.Hidden() > 0.01f) position[axis] = (span.view_min - span.content_min) / span.Hidden();
  }
  return position;
}

void ScrollView::SetPosition(int axis, float position) {
  if (!View()) return;
  const Span span = SpanOf(axis);
  velocity_[axis] = wheel_ = 0;
  // With a view from 0 to 400 and content 1000 long, 600 are hidden. Position 1 puts content_min
  // at -600, so the far ends meet.
  if (span.Hidden() > 0) Move(axis, span.view_min - position * span.Hidden() - span.content_min);
}

void ScrollView::SetHorizontalPosition(float position) { SetPosition(0, position); }
void ScrollView::SetVerticalPosition(float position) { SetPosition(1, position); }

void ScrollView::Move(int axis, float by) {
  Vec2 at = content_->AnchoredPosition();
  at[axis] += by;
  content_->SetAnchoredPosition(at);
}

void ScrollView::KeepWithin(int axis) {
  const float beyond = SpanOf(axis).Beyond();
  if (beyond == 0) return;
  Move(axis, beyond);
  // Otherwise the rest of the momentum or wheel would push against the end again in the next
  // frame.
  velocity_[axis] = wheel_ = 0;
}

void ScrollView::OnDragStart(const PointerEvent&) {
  dragged_ = true;
  velocity_ = Vec2(0);
  wheel_ = 0;
}

void ScrollView::OnDrag(const PointerEvent& event) {
  const Ref<Rect> view = View();
  if (!view) return;
  const Vec2 by =
      Canvas::ScreenToLocal(event.position, view) - Canvas::ScreenToLocal(event.position - event.moved, view);
  for (int axis = 0; axis < 2; ++axis) {
    if (!Moves(axis)) continue;
    const float beyond = SpanOf(axis).Beyond();
    // Opposite signs mean the drag leads further out: with 10 beyond the end, a pull of 8 moves
    // only 4. A pull back counts in full.
    const float moved = beyond * by[axis] < 0 ? by[axis] * kStretchiness : by[axis];
    Move(axis, moved);
    pulled_[axis] += moved;
    if (!elastic_) KeepWithin(axis);
  }
}

void ScrollView::OnDragEnd(const PointerEvent&) { dragged_ = false; }

void ScrollView::OnWheel(const PointerEvent& event) {
  wheel_ += event.wheel * kUnitsPerNotch * (vertical_ ? -1 : 1);
  velocity_ = Vec2(0);
}

void ScrollView::Roll(float delta) {
  const int axis = vertical_ ? 1 : 0;
  // The exponential makes the pace independent of the frame rate: at 60 frames a second, 180 units
  // begin with a step of about 37. The last unit goes at once, so that wheel_ reaches exactly 0.
  const float by = std::abs(wheel_) < 1 ? wheel_ : wheel_ * (1 - std::exp(-kWheelSpeed * delta));
  wheel_ -= by;
  Move(axis, by);
  KeepWithin(axis);
}

void ScrollView::OnDisable() {
  PointerTarget::OnDisable();
  dragged_ = false;
  velocity_ = Vec2(0);
  wheel_ = 0;
}

void ScrollView::OnLateFrame() {
  const float delta = Time::UnscaledDelta();
  if (!View() || delta <= 0) return;
  if (wheel_ != 0) Roll(delta);
  for (int axis = 0; axis < 2; ++axis) {
    if (!Moves(axis)) continue;
    if (dragged_) {
      // Blending over several frames keeps one jerky frame from deciding the throw, and a finger
      // held still lets the speed die away.
      velocity_[axis] = glm::mix(velocity_[axis], pulled_[axis] / delta, std::min(1.0f, delta * 10));
    } else {
      Glide(axis, delta);
    }
  }
  pulled_ = Vec2(0);
  if (const Vec2 now = NormalizedPosition(); now != told_) {
    told_ = now;
    changes_.Run(*this, "OnChange", now);
  }
}

void ScrollView::Glide(int axis, float delta) {
  const float beyond = SpanOf(axis).Beyond();
  float& velocity = velocity_[axis];
  if (beyond != 0 && elastic_) {
    // Runs from 0 to the whole way back, so the result is this frame's step. Within half a unit it
    // lands exactly.
    const float back = SmoothDamp(0, beyond, velocity, kSpringBack, delta);
    const bool there = std::abs(beyond - back) < 0.5f;
    Move(axis, there ? beyond : back);
    if (there) velocity = 0;
    return;
  }
  if (velocity != 0) {
    // A speed of 1000 is about 367 after half a second, at any frame rate.
    velocity *= std::pow(kSlowing, delta);
    if (std::abs(velocity) < 1) velocity = 0;
    Move(axis, velocity * delta);
  }
  if (!elastic_) KeepWithin(axis);
}

}  // namespace engine
