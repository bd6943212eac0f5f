/*
 * Works out where a widget lies and how large it is from its anchors, size, pivot and content.
 * Stretched lengths are not stored but asked of the outer rectangle each time, after a layout
 * there has settled. Setters skip values that change nothing; a new size is then told to the
 * object, to its own layout and to the one around it.
 */
#include "engine/ui/rect.h"

#include <utility>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_group.h"

namespace engine {

ENGINE_COMPONENT(Rect);

Rect* Rect::Of(Ref<Object> object) {
  const Object* at = object.Get();
  return at ? static_cast<Rect*>(at->GetPlacement()) : nullptr;
}

void Rect::Fields(engine::Fields& f) {
  f("at", at_);
  f("size", size_);
  f("anchor", anchors_);
  f("pivot", pivot_);
  f("z", z_);
}

void Rect::OnEnable() { TellOuterLayout(); }
void Rect::OnDisable() { TellOuterLayout(); }

void Rect::TellOuterLayout() {
  if (Rect* outer = Outer(); outer && outer->parts_.layout) outer->parts_.layout->Changed();
}

void Rect::OnChildrenChanged() {
  if (parts_.layout) parts_.layout->Changed();
}

Rect* Rect::Outer() const { return Of(object()->Parent()); }

float Rect::OuterLength(int axis) const {
  const Rect* outer = Outer();
  return outer ? outer->Length(axis) : Canvas::SizeFor(Canvas::kReference)[axis];
}

// Stretched anchors come first: along them neither an automatic size nor a fitting layout counts.
bool Rect::Automatic(int axis) const {
  return !Stretched(axis) && (size_.Auto(axis) || (parts_.layout && parts_.layout->Fits(axis)));
}

float Rect::Length(int axis) const {
  const Rect* outer = Outer();
  if (!outer && parts_.canvas) return parts_.canvas->Size()[axis];
  if (outer && outer->parts_.layout && outer->parts_.layout->SizesChildren()) outer->parts_.layout->Settle();
  if (Automatic(axis)) return ContentLength(axis);
  // Anchors from 0 to 1 in an outer length of 400, with a stored length of -20, give 380. Anchors
  // at one point have no span, so the outer length isn't asked for.
  const float span = anchors_.max[axis] - anchors_.min[axis];
  return (span != 0 ? span * OuterLength(axis) : 0) + (size_.Auto(axis) ? 0 : size_.length[axis]);
}

float Rect::ContentLength(int axis) const {
  if (parts_.layout) return parts_.layout->OwnLength(axis);
  if (parts_.graphic) return parts_.graphic->OwnLength(axis);
  // Parts join when they are first active; until then they are looked up.
  if (const Ref<LayoutGroup> layout = object()->Get<LayoutGroup>()) return layout->OwnLength(axis);
  const Ref<Graphic> graphic = object()->Get<Graphic>();
  return graphic ? graphic->OwnLength(axis) : 0;
}

float Rect::LengthInLayout(int axis) const {
  if (!Stretched(axis)) return Length(axis);
  return size_.Auto(axis) ? 0 : size_.length[axis];
}

void Rect::SetLength(int axis, float length) {
  const float span = anchors_.max[axis] - anchors_.min[axis];
  // Only what goes beyond the anchors is stored, the reverse of Length: 380 wanted within a span
  // of 400 stores -20.
  const float beyond = length - (span != 0 ? span * OuterLength(axis) : 0);
  if (size_.length[axis] == beyond) return;
  size_.length[axis] = beyond;
  SizeChanged();
}

void Rect::SetSize(Vec2 size) {
  SetLength(0, size.x);
  SetLength(1, size.y);
}

void Rect::SetSizeDelta(Vec2 delta) {
  if (size_.length == delta) return;
  size_.length = delta;
  SizeChanged();
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
  if (anchors_ == Anchors{min, max}) return;
  anchors_ = {min, max};
  SizeChanged();
}

void Rect::Fill() {
  SetAnchors({0, 0}, {1, 1});
  SetAnchoredPosition({0, 0});
  SetSizeDelta({0, 0});
}

void Rect::SetPivot(Vec2 pivot) {
  if (pivot_ == pivot) return;
  pivot_ = pivot;
  SizeChanged();
}

Area Rect::Area() const {
  const Vec2 size = Size();
  // A pivot of 0.5 and a length of 100 give -50 to 50.
  const Vec2 min = -pivot_ * size;
  return {min, min + size};
}

float Rect::AnchorPoint(int axis) const {
  const Rect* outer = Outer();
  // Anchors at 1 in an outer rectangle 400 long with its pivot at 0.5 give (1 - 0.5) * 400 = 200.
  // When the two shares are equal the outer length isn't needed.
  const float share = anchors_.min[axis] + (anchors_.max[axis] - anchors_.min[axis]) * pivot_[axis];
  const float from = outer ? outer->pivot_[axis] : 0.5f;
  return share == from ? 0 : (share - from) * OuterLength(axis);
}

void Rect::LetOuterSettle() const {
  if (const Rect* outer = Outer(); outer && outer->parts_.layout) outer->parts_.layout->Settle();
}

Vec2 Rect::AnchoredPosition() const {
  LetOuterSettle();
  return at_;
}

void Rect::SetAnchoredPosition(Vec2 position) {
  if (at_ == position) return;
  at_ = position;
  object()->PlaceChanged();
}

Vec3 Rect::LocalPosition() const {
  LetOuterSettle();
  return {at_.x + AnchorPoint(0), at_.y + AnchorPoint(1), z_};
}

void Rect::SetLocalPosition(Vec3 position) {
  // The depth is kept here because SetAnchoredPosition compares x and y alone and would miss a
  // change of z.
  if (std::exchange(z_, position.z) != position.z) object()->PlaceChanged();
  SetAnchoredPosition({position.x - AnchorPoint(0), position.y - AnchorPoint(1)});
}

void Rect::ContentChanged() {
  // A size that is set or stretched along both axes ignores its content, so nothing around it
  // needs to hear of this.
  if (Automatic(0) || Automatic(1)) SizeChanged();
}

void Rect::SizeChanged() {
  object()->PlaceChanged();
  if (parts_.layout) parts_.layout->Changed();
  TellOuterLayout();
}

}  // namespace engine
