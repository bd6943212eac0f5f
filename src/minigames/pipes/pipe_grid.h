#pragma once

#include <array>
#include <string>
#include <vector>

// Five by five cells with pipes, and the water that runs through them from the taps to the tubs. There are two waters,
// and each has tubs of its own. Sides are numbered 0 up, 1 right, 2 down, 3 left, cells row by row from the top left.
class PipeGrid {
 public:
  static constexpr int kSide = 5, kCells = kSide * kSide;
  enum class Kind { None, Pipe, Tap, Tub };
  enum class Water { None, Yellow, Blue };
  struct Piece {
    int sides = 0;  // a bit for each that is open, before the cell is turned
    Water water = Water::None;
    bool Open(int side, int quarters) const { return sides >> ((side - quarters) & 3) & 1; }
  };
  // Two pipes in one cell cross each other, or pass by, and turn together.
  struct Cell {
    Kind kind = Kind::None;
    Water own = Water::None;  // of a tap or a tub
    std::vector<Piece> pieces;
    int turned = 0;      // quarters clockwise
    int solved = 0;      // how it is turned in the solution
    bool Right() const;  // looks as in the solution
  };

  // What the table says: "UD" and its like are pipes by their open sides, "UD+LR" are two in one cell, "YHD" is a
  // yellow tap that runs down, "BTL" a blue tub that is filled from the left, all else is nothing.
  PipeGrid(const std::vector<std::string>& cells, const std::string& solved);

  const Cell& operator[](int cell) const { return cells_.at(static_cast<size_t>(cell)); }
  void Turn(int cell);  // by a quarter, clockwise
  void Solve();
  bool Joined() const;  // every tub gets its water
  // The first cell on the water's way that doesn't stand right; -1 when there is none.
  int Hint() const;

  static int Beside(int cell, int side);  // -1 beyond the edge

 private:
  struct Place {
    int cell = 0, piece = 0;
    bool operator==(const Place&) const = default;
  };
  // From a tap on, each piece that the water reaches, as the cells stand now or in the solution.
  std::vector<Place> Way(int tap, bool in_solution) const;
  void Flow();

  std::array<Cell, kCells> cells_;
};
