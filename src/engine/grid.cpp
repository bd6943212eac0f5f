/*
 * Files numbered boxes under the cells they touch, or in one shared list when their range is big.
 * Marks stamp those cells with a rising count, so that a caller can ask whether anything was
 * marked near a place since an earlier count.
 */
#include "engine/grid.h"

namespace engine {

void Grid::Put(int number, const Bounds& bounds) {
  if (number >= static_cast<int>(entries_.size())) entries_.resize(static_cast<size_t>(number) + 1);
  Entry& entry = entries_[number];
  const Range range = RangeOf(bounds);
  // Must use the old range to find the old cells. It also clears `placed`, so the code below files
  // the entry anew.
  if (entry.placed && range != entry.range) Remove(number);
  entry.bounds = bounds;
  area_.Add(bounds);
  if (entry.placed) return;
  entry.placed = true;
  entry.range = range;
  if (range.Big()) {
    big_.numbers.push_back(number);
  } else {
    EachCell(range, [&](int cell) { cells_[cell].numbers.push_back(number); });
  }
}

void Grid::Remove(int number) {
  if (!Has(number)) return;
  Entry& entry = entries_[number];
  entry.placed = false;
  // The last number fills the gap, so the lists keep no order.
  const auto remove = [&](std::vector<int>& numbers) {
    *std::find(numbers.begin(), numbers.end(), number) = numbers.back();
    numbers.pop_back();
  };
  if (entry.range.Big()) {
    remove(big_.numbers);
  } else {
    EachCell(entry.range, [&](int cell) { remove(cells_[cell].numbers); });
  }
}

// An entry that isn't placed marks nothing, so mark before removing.
void Grid::Mark(int number) {
  if (!Has(number)) return;
  const Entry& entry = entries_[number];
  ++marks_;
  if (entry.range.Big()) {
    big_.marked = marks_;
  } else {
    EachCell(entry.range, [&](int cell) { cells_[cell].marked = marks_; });
  }
}

bool Grid::MarkedSince(const Bounds& where, uint64_t time) const {
  // Big entries belong to no cell, so a mark on one counts everywhere.
  bool marked = big_.marked > time;
  EachCell(RangeOf(where), [&](int cell) { marked |= cells_[cell].marked > time; });
  return marked;
}

}  // namespace engine
