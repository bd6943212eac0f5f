#include "minigames/pipes/pipe_grid.h"

#include <algorithm>
#include <string_view>

namespace {
constexpr std::string_view kSides = "URDL";
}

bool PipeGrid::Cell::Right() const {
  for (int side = 0; side < 4; ++side)
    if (OpenWhen(turned, side) != OpenWhen(solved, side)) return false;
  return true;
}

PipeGrid::PipeGrid(const std::vector<std::string>& cells, const std::string& solved) {
  for (size_t i = 0; i < cells_.size() && i < cells.size() && i < solved.size(); ++i) {
    Cell& cell = cells_[i];
    for (const char letter : cells[i])
      if (const size_t side = kSides.find(letter); side != kSides.npos) cell.sides |= 1 << side;
    if (cell.sides != 0) cell.kind = cells[i][0] == 'H' ? Kind::Tap : cells[i][0] == 'T' ? Kind::Tub : Kind::Pipe;
    cell.solved = (solved[i] - '0') & 3;
  }
  Flow();
}

void PipeGrid::Turn(int cell) {
  Cell& turning = cells_.at(static_cast<size_t>(cell));
  if (turning.kind != Kind::Pipe) return;
  turning.turned = (turning.turned + 1) % 4;
  Flow();
}

void PipeGrid::Solve() {
  for (Cell& cell : cells_) cell.turned = cell.solved;
  Flow();
}

bool PipeGrid::Joined() const {
  return std::ranges::all_of(cells_, [](const Cell& cell) { return cell.kind != Kind::Tub || cell.wet; });
}

int PipeGrid::Hint() const {
  for (int tap = 0; tap < kCells; ++tap) {
    if ((*this)[tap].kind != Kind::Tap) continue;
    for (const int cell : Way(tap, true))
      if (!(*this)[cell].Right()) return cell;
  }
  return -1;
}

int PipeGrid::Beside(int cell, int side) {
  const int x = cell % kSide + (side == 1) - (side == 3), y = cell / kSide + (side == 2) - (side == 0);
  return x < 0 || x >= kSide || y < 0 || y >= kSide ? -1 : y * kSide + x;
}

std::vector<int> PipeGrid::Way(int tap, bool in_solution) const {
  const auto open = [&](int cell, int side) {
    const Cell& piece = (*this)[cell];
    return piece.OpenWhen(in_solution ? piece.solved : piece.turned, side);
  };
  std::vector<int> way{tap};
  for (size_t i = 0; i < way.size(); ++i) {
    for (int side = 0; side < 4; ++side) {
      const int next = open(way[i], side) ? Beside(way[i], side) : -1;
      if (next >= 0 && open(next, (side + 2) % 4) && std::ranges::count(way, next) == 0) way.push_back(next);
    }
  }
  return way;
}

void PipeGrid::Flow() {
  for (Cell& cell : cells_) cell.wet = false;
  for (int tap = 0; tap < kCells; ++tap) {
    if (cells_[static_cast<size_t>(tap)].kind != Kind::Tap) continue;
    for (const int cell : Way(tap, false)) cells_[static_cast<size_t>(cell)].wet = true;
  }
}
