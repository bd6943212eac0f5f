/*
 * Reads a level into cells and works out which pieces each tap's water reaches. Way follows the
 * joined pipes from a tap, either as they stand or as in the solution; Flow colours the pieces
 * with the first, and Hint searches the second. The constructor, Turn and Solve each end with
 * Flow, so Joined can rely on the stored water.
 */
#include "minigames/pipes/pipe_grid.h"

#include <algorithm>
#include <set>
#include <string_view>

namespace {

constexpr std::string_view kSides = "URDL";

PipeGrid::Cell Read(std::string_view text) {
  using Kind = PipeGrid::Kind;
  using Water = PipeGrid::Water;
  PipeGrid::Cell cell{Kind::Pipe, Water::None, {{}}};
  for (const char letter : text) {
    // The place in kSides is the bit: "UD" gives 1 + 4 = 5, "LR" gives 8 + 2 = 10.
    if (const size_t side = kSides.find(letter); side != kSides.npos) cell.pieces.back().sides |= 1 << side;
    if (letter == '+') cell.pieces.emplace_back();
    if (letter == 'H' || letter == 'T') cell.kind = letter == 'H' ? Kind::Tap : Kind::Tub;
    if (letter == 'Y' || letter == 'B') cell.own = letter == 'Y' ? Water::Yellow : Water::Blue;
  }
  return cell.pieces.front().sides == 0 ? PipeGrid::Cell() : cell;
}

}  // namespace

bool PipeGrid::Cell::Right() const {
  const auto lie = [this](int quarters) {
    std::set<int> open;
    // Turns the four bits in a ring: 5 becomes 10 after one quarter and also after three, so a
    // straight pipe is right either way. The set ignores which piece comes first.
    for (const Piece& piece : pieces) open.insert((piece.sides << quarters | piece.sides >> (4 - quarters)) & 15);
    return open;
  };
  return lie(turned) == lie(solved);
}

PipeGrid::PipeGrid(const std::vector<std::string>& cells, const std::string& solved) {
  // The shortest of the three ends the reading; cells beyond it stay empty.
  for (size_t i = 0; i < cells_.size() && i < cells.size() && i < solved.size(); ++i) {
    cells_[i] = Read(cells[i]);
    cells_[i].solved = (solved[i] - '0') & 3;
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
  return std::ranges::all_of(
      cells_, [](const Cell& cell) { return cell.kind != Kind::Tub || cell.pieces.front().water == cell.own; });
}

int PipeGrid::Hint() const {
  for (int tap = 0; tap < kCells; ++tap) {
    if ((*this)[tap].kind != Kind::Tap) continue;
    // The way runs outwards from the tap, so the first wrong cell is one of the nearest to it.
    for (const Place& place : Way(tap, true))
      if (!(*this)[place.cell].Right()) return place.cell;
  }
  return -1;
}

int PipeGrid::Beside(int cell, int side) {
  // Column and row are checked apart, or the right neighbour of cell 4 would be cell 5, in the
  // next row.
  const int x = cell % kSide + (side == 1) - (side == 3), y = cell / kSide + (side == 2) - (side == 0);
  return x < 0 || x >= kSide || y < 0 || y >= kSide ? -1 : y * kSide + x;
}

std::vector<PipeGrid::Place> PipeGrid::Way(int tap, bool in_solution) const {
  const auto open = [&](const Place& place, int side) {
    const Cell& cell = (*this)[place.cell];
    return cell.pieces[place.piece].Open(side, in_solution ? cell.solved : cell.turned);
  };
  std::vector<Place> way{{tap, 0}};
  // The list grows while it is read, hence the index. Places already in it aren't added again,
  // which ends the search when pipes form a ring.
  for (size_t i = 0; i < way.size(); ++i) {
    for (int side = 0; side < 4; ++side) {
      Place next{open(way[i], side) ? Beside(way[i].cell, side) : -1};
      if (next.cell < 0) continue;
      // Water leaving to the right (1) needs a piece that is open on the left (3).
      const int pieces = static_cast<int>((*this)[next.cell].pieces.size());
      while (next.piece < pieces && !open(next, (side + 2) % 4)) ++next.piece;
      if (next.piece < pieces && std::ranges::count(way, next) == 0) way.push_back(next);
    }
  }
  return way;
}

// Where both waters meet, that of the later tap shows.
void PipeGrid::Flow() {
  for (Cell& cell : cells_)
    for (Piece& piece : cell.pieces) piece.water = Water::None;
  for (int tap = 0; tap < kCells; ++tap) {
    if ((*this)[tap].kind != Kind::Tap) continue;
    for (const Place& place : Way(tap, false)) {
      Cell& cell = cells_[static_cast<size_t>(place.cell)];
      const bool strange = cell.own != Water::None && cell.own != (*this)[tap].own;  // stays as it is
      if (!strange) cell.pieces[static_cast<size_t>(place.piece)].water = (*this)[tap].own;
    }
  }
}
