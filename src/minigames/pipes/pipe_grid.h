#pragma once

#include <array>
#include <string>
#include <vector>

// Five by five pieces of pipe, and the water that runs through them from the taps to the tubs. Sides are numbered 0 up,
// 1 right, 2 down, 3 left, cells row by row from the top left.
class PipeGrid {
 public:
  static constexpr int kSide = 5, kCells = kSide * kSide;
  enum class Kind { None, Pipe, Tap, Tub };
  struct Cell {
    Kind kind = Kind::None;
    int sides = 0;   // a bit for each that is open, before it is turned
    int turned = 0;  // quarters clockwise
    int solved = 0;  // how it is turned in the solution
    bool wet = false;
    bool Open(int side) const { return OpenWhen(turned, side); }
    bool OpenWhen(int quarters, int side) const { return sides >> ((side - quarters) & 3) & 1; }
    bool Right() const;  // as in the solution: a straight piece also upside down
  };

  // What the table says: "UD" and its like are pipes by their open sides, "HD" is a tap that runs down, "TL" a tub that
  // is filled from the left, all else is nothing.
  PipeGrid(const std::vector<std::string>& cells, const std::string& solved);

  const Cell& operator[](int cell) const { return cells_.at(static_cast<size_t>(cell)); }
  void Turn(int cell);  // by a quarter, clockwise
  void Solve();
  bool Joined() const;  // every tub gets water
  // The first piece on the water's way that doesn't stand right; -1 when there is none.
  int Hint() const;

 private:
  static int Beside(int cell, int side);  // -1 beyond the edge
  // From a tap on, each piece that the water reaches, as the pieces stand now or in the solution.
  std::vector<int> Way(int tap, bool in_solution) const;
  void Flow();

  std::array<Cell, kCells> cells_;
};
