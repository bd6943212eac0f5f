#pragma once

#include "engine/ui/placing.h"
#include "engine/ui/rect.h"

namespace engine {

// The outermost one covers the screen: it is `reference` units wide and as high as the screen's shape asks for, wider
// when that were less than the pages need. The origin is in the centre. One inside another draws its part in an order
// of its own when it overrides the sorting.
class Canvas final : public RectPart<&Rect::Parts::canvas> {
 public:
  static constexpr float kReference = 1080;
  static constexpr float kLowest = 1920;  // the height that pages are made for

  void Fields(engine::Fields& f) override;  // order, overrideSorting, takesTaps, reference
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  int Order() const { return order_; }  // higher ones are drawn later, whatever their place in the tree
  void SetOrder(int order) { order_ = order; }
  bool OverrideSorting() const { return override_sorting_; }
  void SetOverrideSorting(bool override_sorting) { override_sorting_ = override_sorting; }
  bool TakesTaps() const { return takes_taps_; }
  void SetTakesTaps(bool takes_taps) { takes_taps_ = takes_taps; }  // off: everything in it lets taps through

  float Reference() const { return reference_; }
  void SetReference(float width);
  Vec2 Size() const { return SizeFor(Outermost().reference_); }  // of the screen, in units
  float Scale() const;                                           // pixels of one unit
  const Canvas& Outermost() const;
  static Vec2 SizeFor(float reference);
  Placing PlacingOnScreen() const;  // of the space that its widgets are in

  // A point of the screen, seen from the rectangle's pivot; and back.
  static Vec2 ScreenToLocal(Vec2 screen, Ref<Rect> rect);
  static Vec2 LocalToScreen(Vec2 local, Ref<Rect> rect);
  static Vec2 ScreenPoint(Ref<Object> widget) { return LocalToScreen({0, 0}, widget->Get<Rect>()); }

  static const std::vector<Canvas*>& Live();
  static void FollowScreen();  // when the window has another size than at the last call

 private:
  int order_ = 0;
  float reference_ = kReference;
  bool override_sorting_ = false;
  bool takes_taps_ = true;
};

}  // namespace engine
