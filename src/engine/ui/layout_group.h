#pragma once

#include "engine/named_enum.h"
#include "engine/ui/rect.h"

namespace engine {

enum class LayoutDirection { Vertical, Horizontal, Grid };
inline std::span<const std::string_view> NamesOf(LayoutDirection) {
  static constexpr std::string_view kNames[] = {"vertical", "horizontal", "grid"};
  return kNames;
}

// Places the visible children one after another, in the sizes they have. It does so again before the next look at a
// position whenever a child came, went, moved in order or changed its size. While switched off it leaves them alone.
class LayoutGroup final : public RectPart<&Rect::Parts::layout> {
 public:
  void Fields(engine::Fields& f) override;  // direction, spacing, padding, columns, cell, align, fit
  void OnEnable() override;

  // For Rect.
  float OwnLength(int axis) const;  // of all children with spacing and padding
  bool Fits(int axis) const;        // the rectangle takes that length whatever size it was given
  bool SizesChildren() const { return direction_ == LayoutDirection::Grid && cell_ != Vec2(0); }
  void Changed();
  void Settle();

 private:
  struct Grid {
    int columns, rows;
    Vec2 cell;
  };
  std::vector<Rect*> Children() const;
  Grid GridOf(const std::vector<Rect*>& children) const;
  float Measure(int axis) const;
  void PlaceInRow(const std::vector<Rect*>& children, Area inner);
  void PlaceInGrid(const std::vector<Rect*>& children, Area inner);
  Vec2 Align() const;

  LayoutDirection direction_ = LayoutDirection::Vertical;
  Vec2 spacing_{0};
  Vec4 padding_{0};                    // left, bottom, right, top
  int columns_ = 0;                    // of a grid; 0: as many as find room
  Vec2 cell_{0};                       // size given to each child of a grid; 0: the largest child's
  Anchors align_{Vec2(-1), Vec2(-1)};  // where the children stand; unset: at the start, centred across
  bool fit_ = false;

  bool placed_ = false, settling_ = false;
  Area placed_for_;
  mutable bool measured_[2] = {false, false};
  mutable float measure_[2] = {0, 0};
  mutable float measured_width_ = 0;  // for which the height was measured
};

// How a child of a layout group wants to be treated.
class LayoutElement final : public RectPart<&Rect::Parts::element> {
 public:
  void Fields(engine::Fields& f) override;  // width, height, ignore
  void OnCreate() override;
  bool Ignored() const { return ignore_; }  // stays where it is

 private:
  float width_ = -1, height_ = -1;  // below 0: the rectangle's own
  bool ignore_ = false;
};

}  // namespace engine
