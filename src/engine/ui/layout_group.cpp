/*
 * Measures a group of children and gives each its position in a row, column or grid. Results are
 * kept until needed anew: measured_ guards the lengths for OwnLength, placed_ and placed_for_
 * guard the positions for Settle. Changed drops both and passes the word to the rectangle, and the
 * next OwnLength or Settle does the work. settling_ keeps the moves that Settle makes itself from
 * counting as changes. A group that is not active in the scene measures afresh on each request and
 * places nothing.
 */
#include "engine/ui/layout_group.h"

#include <algorithm>

namespace engine {

ENGINE_COMPONENT(LayoutGroup);
ENGINE_COMPONENT(LayoutElement);

void LayoutGroup::Fields(engine::Fields& f) {
  f("direction", direction_);
  f("spacing", spacing_);
  f("padding", padding_);
  f("columns", columns_);
  f("cell", cell_);
  f("align", align_);
  f("fit", fit_);
}

void LayoutGroup::OnEnable() {
  // Changed returns early when nothing is held as up to date; this makes sure that it goes
  // through.
  placed_ = true;  // whatever was changed while this was off
  Changed();
}

void LayoutGroup::Changed() {
  // If nothing was measured or placed since the last notice, the rectangle has been told already,
  // so a run of changes costs one notice.
  if (settling_ || (!placed_ && !measured_[0] && !measured_[1])) return;
  placed_ = measured_[0] = measured_[1] = false;
  object()->PlaceChanged();
  if (Rect* rect = OwnRect()) rect->ContentChanged();
}

// Only the axis along which the children run can follow them; for a grid that is the height.
bool LayoutGroup::Fits(int axis) const { return fit_ && axis == (direction_ == LayoutDirection::Horizontal ? 0 : 1); }

std::vector<Rect*> LayoutGroup::Children() const {
  std::vector<Rect*> children;
  const Object& parent = *object();
  for (int i = 0; i < parent.ChildCount(); ++i) {
    const Ref<Object> child = parent.Child(i);
    Rect* rect = Rect::Of(child);
    if (rect && child->Active() && !(rect->On().element && rect->On().element->Ignored())) children.push_back(rect);
  }
  return children;
}

Vec2 LayoutGroup::Align() const {
  if (align_.min.x >= 0) return align_.min;
  return direction_ == LayoutDirection::Vertical     ? Vec2(0.5f, 1)
         : direction_ == LayoutDirection::Horizontal ? Vec2(0, 0.5f)
                                                     : Vec2(0, 1);
}

LayoutGroup::Grid LayoutGroup::GridOf(const std::vector<Rect*>& children) const {
  Grid grid{columns_, 0, cell_};
  if (cell_ == Vec2(0))
    for (const Rect* child : children)
      grid.cell = glm::max(grid.cell, Vec2(child->LengthInLayout(0), child->LengthInLayout(1)));
  const int count = static_cast<int>(children.size());
  if (columns_ <= 0) {
    // An automatic width follows from the columns, so the columns can't follow from it: all
    // children then stand in one row.
    const bool free = OwnRect()->Automatic(0);  // nothing limits its width
    // n cells have n - 1 gaps, so one more spacing in the room lets a plain division count them. A
    // width of 320 without padding, cells of 100 and a spacing of 10 give 330.01 / 110, cut to 3
    // columns. The 0.01 forgives rounding, and the least step of 1 prevents a division by zero.
    const float room = free ? 0 : OwnRect()->Length(0) - padding_.x - padding_.z + spacing_.x;
    const float step = std::max(grid.cell.x + spacing_.x, 1.0f);
    grid.columns = free ? count : static_cast<int>(std::clamp((room + 0.01f) / step, 1.0f, 1000.0f));
  }
  // Even an empty group gets one column, since the next line divides by it.
  grid.columns = std::clamp(grid.columns, 1, std::max(count, 1));
  // Rounded up: 7 children in 3 columns take (7 + 2) / 3 = 3 rows.
  grid.rows = (count + grid.columns - 1) / grid.columns;
  return grid;
}

float LayoutGroup::OwnLength(int axis) const {
  if (!ActiveInScene()) return Measure(axis);  // hidden children don't tell of changes
  // A height may follow from the width: texts break their lines, grids their rows.
  const float width = axis == 0 || OwnRect()->Automatic(0) ? 0 : OwnRect()->Length(0);
  // A height counts only for the width it was measured at, even if no change was reported since.
  if (!measured_[axis] || (axis == 1 && measured_width_ != width)) {
    measure_[axis] = Measure(axis);
    measured_[axis] = true;
    if (axis == 1) measured_width_ = width;
  }
  return measure_[axis];
}

float LayoutGroup::Measure(int axis) const {
  const std::vector<Rect*> children = Children();
  // The padding is left, bottom, right, top, so an axis and that axis + 2 are its two sides.
  const float around = padding_[axis] + padding_[axis + 2];
  if (children.empty()) return around;
  // Three children of 20 with a spacing of 5 and a padding of 10 on both sides make 20 + 60 + 10 =
  // 90.
  const auto row = [&](int count, float lengths) { return around + lengths + spacing_[axis] * (count - 1); };
  if (direction_ == LayoutDirection::Grid) {
    const Grid grid = GridOf(children);
    const int count = axis == 0 ? grid.columns : grid.rows;
    return row(count, count * grid.cell[axis]);
  }
  const bool along = axis == (direction_ == LayoutDirection::Horizontal ? 0 : 1);
  float sum = 0, largest = 0;
  for (const Rect* child : children) {
    const float length = child->LengthInLayout(axis);
    sum += length;
    largest = std::max(largest, length);
  }
  return along ? row(static_cast<int>(children.size()), sum) : around + largest;
}

void LayoutGroup::Settle() {
  if (settling_ || !ActiveInScene()) return;
  settling_ = true;
  const Rect& rect = *OwnRect();
  const Area area = rect.Area();
  // Positions stay good while no change was reported and the rectangle keeps its area.
  if (!placed_ || placed_for_ != area) {
    const Area inner{area.min + Vec2(padding_.x, padding_.y), area.max - Vec2(padding_.z, padding_.w)};
    const std::vector<Rect*> children = Children();
    if (direction_ == LayoutDirection::Grid) {
      PlaceInGrid(children, inner);
    } else {
      PlaceInRow(children, inner);
    }
    placed_ = true;
    placed_for_ = area;
  }
  settling_ = false;
}

namespace {

// Puts the child's lower left corner there.
void PutCorner(Rect& child, Vec2 corner, Vec2 size) {
  const Vec2 pivot = corner + child.Pivot() * size;
  const Vec3 old = child.LocalPosition();
  // Writing only real moves keeps a repeated pass from reporting changes of place that didn't
  // happen.
  if (Vec2(old) != pivot) child.SetLocalPosition({pivot, old.z});
}

}  // namespace

void LayoutGroup::PlaceInRow(const std::vector<Rect*>& children, Area inner) {
  const int along = direction_ == LayoutDirection::Horizontal ? 0 : 1, across = 1 - along;
  const Vec2 align = Align();
  float total = spacing_[along] * (static_cast<float>(children.size()) - 1);
  for (const Rect* child : children) total += child->Length(along);
  const float free = inner.Size()[along] - total;
  // As y points up, a column is filled from its top down, and at is the upper edge of the next
  // child. With 100 of height, 70 of it used and an align.y of 0.5, it starts 30 * 0.5 = 15 below
  // the top. If the children need more than there is, free is below 0 and they stick out.
  float at = along == 0 ? inner.min.x + free * align.x : inner.max.y - free * (1 - align.y);
  for (Rect* child : children) {
    const Vec2 size = child->Size();
    Vec2 corner;
    corner[along] = along == 0 ? at : at - size.y;
    corner[across] = inner.min[across] + (inner.Size()[across] - size[across]) * align[across];
    PutCorner(*child, corner, size);
    at += (along == 0 ? 1 : -1) * (size[along] + spacing_[along]);
  }
}

void LayoutGroup::PlaceInGrid(const std::vector<Rect*>& children, Area inner) {
  const Grid grid = GridOf(children);
  const Vec2 step = grid.cell + spacing_;
  // Whole steps hold one spacing too many, behind the last column and row.
  const Vec2 free = inner.Size() - (step * Vec2(grid.columns, grid.rows) - spacing_);
  const Vec2 top_left(inner.min.x + free.x * Align().x, inner.max.y - free.y * (1 - Align().y));
  for (size_t i = 0; i < children.size(); ++i) {
    if (SizesChildren()) children[i]->SetSize(cell_);
    const Vec2 size = children[i]->Size();
    const Vec2 place(i % grid.columns, i / grid.columns);
    // This is the cell's lower left corner. With 3 columns, cells of 100 by 50 and a spacing of
    // 10, child 4 is in column 1 of row 1, so 110 to the right and 60 + 50 = 110 below the top.
    const Vec2 cell = top_left + Vec2(step.x * place.x, -step.y * place.y - grid.cell.y);
    // A child of another size than its cell is centred in it.
    PutCorner(*children[i], cell + (grid.cell - size) * 0.5f, size);
  }
}

void LayoutElement::Fields(engine::Fields& f) {
  f("width", width_);
  f("height", height_);
  f("ignore", ignore_);
}

void LayoutElement::OnCreate() {
  RectPart::OnCreate();
  // Lengths of 0 and more are handed to the rectangle once, here; the group then reads them from
  // there.
  if (width_ >= 0) OwnRect()->SetWidth(width_);
  if (height_ >= 0) OwnRect()->SetHeight(height_);
}

}  // namespace engine
