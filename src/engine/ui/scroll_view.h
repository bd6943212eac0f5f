#pragma once

#include "engine/ui/pointer_target.h"

namespace engine {

// Moves its content within the rectangle around that, which clips it. A drag of more than 10 pixels belongs to the
// scroll view even when it began on a button. Switched off, it lets drags pass and keeps its place.
class ScrollView final : public PointerTarget {
 public:
  void Fields(engine::Fields& f) override;  // content, horizontal, vertical, elastic
  void OnCreate() override;
  void OnDisable() override;
  void OnLateFrame() override;

  Ref<Rect> Content() const { return content_; }
  void SetContent(Ref<Rect> content);  // hangs it at the start of the rectangle around: at the top, or left

  // How far it is scrolled, 0 to 1: x 1 is the right end, y 1 the top. Content that fits has reached its end: (1, 0).
  Vec2 NormalizedPosition() const;
  void SetHorizontalPosition(float position);
  void SetVerticalPosition(float position);
  void OnChange(std::function<void(Vec2)> call, Ref<Component> owner = {}) { changes_.Add(std::move(call), owner); }

  bool WantsPress() const override { return false; }
  bool WantsDrag() const override { return horizontal_ || vertical_; }
  bool WantsWheel() const override { return WantsDrag(); }
  void OnDragStart(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnd(const PointerEvent& event) override;
  void OnWheel(const PointerEvent& event) override;

 private:
  struct Span {  // along one axis, in the viewport's units
    float view_min, view_max, content_min, content_max;
    float Hidden() const { return (content_max - content_min) - (view_max - view_min); }
    float Beyond() const;  // by how much the content must move to cover the view again
  };
  bool Moves(int axis) const { return axis == 0 ? horizontal_ : vertical_; }
  Rect* View() const;           // the rectangle around the content, if there is one
  Span SpanOf(int axis) const;  // with a view only
  void Move(int axis, float by);
  void SetPosition(int axis, float position);
  void Hang(int axis);
  void Glide(int axis, float delta);
  void Roll(float delta);
  void KeepWithin(int axis);

  Ref<Rect> content_;
  bool horizontal_ = false, vertical_ = true, elastic_ = true;
  bool dragged_ = false;
  Vec2 pulled_{0};    // by the drag in this frame
  Vec2 velocity_{0};  // units a second
  float wheel_ = 0;   // units that the wheel will still move it
  Vec2 told_{-1};
  Callbacks<Vec2> changes_;
};

}  // namespace engine
