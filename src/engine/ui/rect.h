#pragma once

#include "engine/ui/area.h"

namespace engine {

class Canvas;
class FadeGroup;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;
class Outline;

// The place and size of a widget. Its pivot is the object's own position, so local position, anchored position and
// world position are three ways to say the same. Units are those of the canvas, y up.
//
// A size that nobody has set is automatic: as large as the text, picture or list on the same object. Along stretched
// anchors it follows the rectangle around.
class Rect final : public Component, public Placement {
 public:
  static Rect* Of(Ref<Object> object);  // null when the object has none

  void Fields(engine::Fields& f) override;  // at, size ("200,auto"), anchor, pivot, z
  void OnEnable() override;
  void OnDisable() override;
  void OnChildrenChanged() override;

  Vec2 AnchoredPosition() const;  // of the pivot, from the anchors
  void SetAnchoredPosition(Vec2 position);
  Vec2 Size() const { return {Length(0), Length(1)}; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetLength(0, width); }
  void SetHeight(float height) { SetLength(1, height); }
  void SetSizeDelta(Vec2 delta);

  Vec2 AnchorMin() const { return anchors_.min; }
  Vec2 AnchorMax() const { return anchors_.max; }
  void SetAnchors(Vec2 min, Vec2 max);  // keeps the anchored position and the size delta
  void SetAnchors(Vec2 point) { SetAnchors(point, point); }
  void Fill();  // exactly covers the rectangle around
  Vec2 Pivot() const { return pivot_; }
  void SetPivot(Vec2 pivot);
  engine::Area Area() const;  // its corners, seen from the pivot

  Vec3 LocalPosition() const override;
  void SetLocalPosition(Vec3 position) override;

  // For the widgets on the same object.
  struct Parts {
    Graphic* graphic = nullptr;
    Canvas* canvas = nullptr;
    FadeGroup* fade = nullptr;
    Mask* mask = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
    Outline* outline = nullptr;
    int targets = 0;  // live components that want pointer events
    Color tint;       // of the picture while it is pressed or can't be
  };
  Parts& On() { return parts_; }
  const Parts& On() const { return parts_; }
  bool Stretched(int axis) const { return anchors_.min[axis] != anchors_.max[axis]; }
  bool Automatic(int axis) const;        // its content decides
  float Length(int axis) const;          // 0 is the width; the width never depends on the height
  float LengthInLayout(int axis) const;  // without what stretched anchors add
  void SetLength(int axis, float length);
  void ContentChanged();  // what decides an automatic size
  void SizeChanged();

 private:
  Rect* Outer() const;
  float OuterLength(int axis) const;
  float ContentLength(int axis) const;
  float AnchorPoint(int axis) const;  // in the outer rectangle, seen from its pivot
  void LetOuterSettle() const;
  void TellOuterLayout();

  Vec2 at_{0};
  Extent size_;  // beyond the span of the anchors
  Anchors anchors_;
  Vec2 pivot_{0.5f};
  float z_ = 0;
  Parts parts_;
};

// A component that its object's rectangle knows: class Mask final : public RectPart<&Rect::Parts::mask>
template <auto part>
class RectPart : public Component {
 public:
  void OnCreate() override {
    Rect& rect = *object()->template GetOrAdd<Rect>();
    rect.On().*part = static_cast<Self*>(this);
    rect.ContentChanged();
  }
  void OnDestroy() override {
    Rect* rect = OwnRect();
    if (!rect || rect->On().*part != this) return;
    rect->On().*part = nullptr;
    rect->ContentChanged();
  }

 protected:
  Rect* OwnRect() const { return Rect::Of(object()); }  // null while the object has none

 private:
  using Self = std::remove_pointer_t<std::remove_reference_t<decltype(std::declval<Rect::Parts>().*part)>>;
};

}  // namespace engine
