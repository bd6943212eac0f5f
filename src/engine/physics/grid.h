#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/math.h"

namespace engine {

inline bool Meet(const Bounds& a, const Bounds& b) {
  return a.min.x <= b.max.x && b.min.x <= a.max.x && a.min.z <= b.max.z && b.min.z <= a.max.z && a.min.y <= b.max.y &&
         b.min.y <= a.max.y;
}

// Finds numbered boxes by place. The ground is cut into square cells; the table of cells repeats itself every
// kCells * kCellSize metres, so that a map may lie anywhere and have any size.
class Grid {
 public:
  void Put(int number, const Bounds& bounds);  // new, or moved
  void Remove(int number);
  const Bounds& BoundsOf(int number) const { return entries_[number].bounds; }

  // For whoever remembers what is around a place: whether anything came, moved or went there after `time`.
  bool ChangedSince(const Bounds& where, uint64_t time) const;
  uint64_t Now() const { return changes_; }

  // Calls call(number) once for each box that meets `where`. The grid must not change meanwhile.
  template <class Call>
  void Visit(const Bounds& where, Call call);
  // The same for each box on the way, roughly the near ones first. The call may lower `reach`, the share of the way
  // that is still of interest.
  template <class Call>
  void Follow(Vec3 from, Vec3 way, float& reach, Call call);

 private:
  static constexpr float kCellSize = 2;
  static constexpr int kCells = 64;  // each way
  static constexpr int kMostCells = 64;

  struct Range {
    int x0, z0, x1, z1;
    bool operator==(const Range&) const = default;
    bool Big() const { return int64_t{x1 - x0 + 1} * (z1 - z0 + 1) > kMostCells; }
  };
  struct Entry {
    Bounds bounds;
    uint32_t seen = 0;  // the last query that came by
    bool placed = false;
    Range range{};
  };
  struct Cell {
    std::vector<int> numbers;
    uint64_t changed = 0;
  };

  static int Index(float at) {
    const float cell = (at > -1e8f ? std::min(at, 1e8f) : -1e8f) / kCellSize;  // no number is far away, too
    const int whole = static_cast<int>(cell);
    return whole - (static_cast<float>(whole) > cell);  // std::floor, which would be a call
  }
  static Range RangeOf(const Bounds& bounds) {
    return {Index(bounds.min.x), Index(bounds.min.z), Index(bounds.max.x), Index(bounds.max.z)};
  }
  static int Place(int x, int z) { return (z & (kCells - 1)) * kCells + (x & (kCells - 1)); }
  void Changed(const Entry& entry);
  template <class Call>
  static void EachCell(const Range& range, Call call) {
    const int x1 = std::min(range.x1, range.x0 + kCells - 1), z1 = std::min(range.z1, range.z0 + kCells - 1);
    for (int z = range.z0; z <= z1; ++z)
      for (int x = range.x0; x <= x1; ++x) call(Place(x, z));
  }

  template <class Call>
  void EachCellOf(const Entry& entry, Call call) {
    if (entry.range.Big()) return call(big_);
    EachCell(entry.range, [&](int cell) { call(cells_[cell]); });
  }

  std::vector<Entry> entries_;
  std::vector<Cell> cells_{kCells * kCells};
  Cell big_;     // boxes over so many cells that a look at each of them is cheaper
  Bounds area_;  // around all boxes there ever were
  uint32_t query_ = 0;
  uint64_t changes_ = 0;
};

template <class Call>
void Grid::Visit(const Bounds& where, Call call) {
  ++query_;
  const auto visit = [&](const std::vector<int>& numbers) {
    for (int number : numbers) {
      Entry& entry = entries_[number];
      if (entry.seen == query_) continue;
      entry.seen = query_;
      if (Meet(entry.bounds, where)) call(number);
    }
  };
  for (int number : big_.numbers)  // nowhere else
    if (Meet(entries_[number].bounds, where)) call(number);
  EachCell(RangeOf(where), [&](int cell) { visit(cells_[cell].numbers); });
}

template <class Call>
void Grid::Follow(Vec3 from, Vec3 way, float& reach, Call call) {
  ++query_;
  Vec3 inverse;
  for (int i = 0; i < 3; ++i) inverse[i] = std::abs(way[i]) > 1e-20f ? 1 / way[i] : 1e20f;
  const auto crosses = [&](const Bounds& bounds, float& enter, float& leave) {
    const Vec3 a = (bounds.min - from) * inverse, b = (bounds.max - from) * inverse;
    const Vec3 near = glm::min(a, b), far = glm::max(a, b);
    enter = std::max({near.x, near.y, near.z, enter});
    leave = std::min({far.x, far.y, far.z, leave});
    return enter <= leave;
  };
  const auto visit = [&](const std::vector<int>& numbers) {
    for (int number : numbers) {
      Entry& entry = entries_[number];
      if (entry.seen == query_) continue;
      entry.seen = query_;
      float enter = 0, leave = reach;
      if (crosses(entry.bounds, enter, leave)) call(number);
    }
  };
  visit(big_.numbers);

  float at = 0, end = reach;
  if (!crosses(area_, at, end)) return;
  const float cells = (end - at) * (std::abs(way.x) + std::abs(way.z)) / kCellSize;
  if (!(cells < kCells * kCells)) {  // so far that it passes them all
    for (const Cell& cell : cells_) visit(cell.numbers);
    return;
  }
  const Vec3 start = from + way * at;
  int x = Index(start.x), z = Index(start.z);
  const int step_x = way.x < 0 ? -1 : 1, step_z = way.z < 0 ? -1 : 1;
  const float cell_x = std::abs(kCellSize * inverse.x), cell_z = std::abs(kCellSize * inverse.z);
  float next_x = (static_cast<float>(x + (step_x > 0)) * kCellSize - from.x) * inverse.x;
  float next_z = (static_cast<float>(z + (step_z > 0)) * kCellSize - from.z) * inverse.z;
  while (at <= std::min(end, reach)) {
    visit(cells_[Place(x, z)].numbers);
    if (next_x < next_z) {
      at = next_x;
      next_x += cell_x;
      x += step_x;
    } else {
      at = next_z;
      next_z += cell_z;
      z += step_z;
    }
  }
}

}  // namespace engine
