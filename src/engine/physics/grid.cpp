/*
 * Keeps the boxes in their cells and stamps each touched cell with a running count of changes.
 * That stamp lets a caller learn cheaply whether its surroundings are still as remembered.
 */
#include "engine/physics/grid.h"

namespace engine {

void Grid::Put(int number, const Bounds& bounds) {
  if (number >= static_cast<int>(entries_.size())) entries_.resize(static_cast<size_t>(number) + 1);
  Entry& entry = entries_[number];
  const Range range = RangeOf(bounds);
  // Within the same cells only the bounds are replaced. Otherwise Remove also stamps the cells it
  // leaves.
  if (range != entry.range) Remove(number);
  entry.bounds = bounds;
  area_.Add(bounds);
  if (!entry.placed) {
    entry.placed = true;
    entry.range = range;
    EachCellOf(entry, [&](Cell& cell) { cell.numbers.push_back(number); });
  }
  Changed(entry);
}

void Grid::Remove(int number) {
  if (number >= static_cast<int>(entries_.size()) || !entries_[number].placed) return;
  Entry& entry = entries_[number];
  entry.placed = false;
  EachCellOf(entry, [&](Cell& cell) {
    *std::find(cell.numbers.begin(), cell.numbers.end(), number) = cell.numbers.back();
    cell.numbers.pop_back();
  });
  Changed(entry);
}

void Grid::Changed(const Entry& entry) {
  ++changes_;
  EachCellOf(entry, [&](Cell& cell) { cell.changed = changes_; });
}

bool Grid::ChangedSince(const Bounds& where, uint64_t time) const {
  if (time == changes_) return false;
  // May say yes needlessly, never no wrongly: big boxes count everywhere, and distant places share
  // cells.
  bool changed = big_.changed > time;
  EachCell(RangeOf(where), [&](int cell) { changed |= cells_[cell].changed > time; });
  return changed;
}

}  // namespace engine
