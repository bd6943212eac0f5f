/*
 * Checks the pipe puzzle without its page: that the levels in the tables cannot be solved in fewer
 * taps than their solution takes, that hints lead to the end from scrambled boards, and how water
 * runs on small boards made by hand. ShortCuts answers the first question by a search with
 * backtracking, in which From, Run and Enter call one another until each tap has its tub or the
 * turns run out.
 */
#include "minigames/pipes/pipe_grid.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

#include "frame/tables/row.h"
#include "tests/support/game.h"

namespace {

using Kind = PipeGrid::Kind;
using Water = PipeGrid::Water;

PipeGrid LevelGrid(const Row& level) { return {level.List("cells"), level.Text("solved")}; }

// Follows the water from each tap to a tub of its own, whichever way the pieces in between could lie.
class ShortCuts {
 public:
  explicit ShortCuts(const PipeGrid& grid) : grid_(grid) { turned_.fill(-1); }
  // Asks for a solution with fewer than the given taps. If the known one takes 12, Exist(12)
  // searches with 11 turns and must fail, while Exist(13) may use 12 and must succeed.
  bool Exist(int taps) { return From(0, taps - 1); }

 private:
  bool From(int tap, int left) {
    while (tap < PipeGrid::kCells && grid_[tap].kind != Kind::Tap) ++tap;
    if (tap == PipeGrid::kCells) return true;
    return Run(tap, tap, 0, -1, left);
  }
  // Out of the piece by every side but the one by which the water came.
  bool Run(int tap, int cell, size_t piece, int from, int left) {
    // A tap is never given a turning, so its -1 counts as 0 here.
    const int turned = std::max(0, turned_[cell]);
    for (int side = 0; side < 4; ++side) {
      const int next = PipeGrid::Beside(cell, side);
      if (side == from || next < 0 || !grid_[cell].pieces[piece].Open(side, turned)) continue;
      if (Enter(tap, next, (side + 2) % 4, left)) return true;
    }
    return false;
  }
  bool Enter(int tap, int cell, int from, int left) {
    const PipeGrid::Cell& entered = grid_[cell];
    // The next tap is followed from inside this call, with the turnings of this path still in
    // force. If it fails, the search comes back here and tries another path for this tap.
    if (entered.kind == Kind::Tub)
      return entered.own == grid_[tap].own && entered.pieces[0].Open(from, 0) && From(tap + 1, left);
    if (entered.kind != Kind::Pipe) return false;
    // A cell with two pieces may have been crossed already. Then its turning is fixed, is tried
    // once and costs nothing more; otherwise 0 to 3 turns are tried, as far as left allows.
    const int known = turned_[cell];
    for (int turns = std::max(0, known); turns <= (known < 0 ? std::min(3, left) : known); ++turns) {
      turned_[cell] = turns;
      for (size_t piece = 0; piece < entered.pieces.size(); ++piece)
        if (entered.pieces[piece].Open(from, turns) && Run(tap, cell, piece, from, known < 0 ? left - turns : left))
          return true;
    }
    // Undone only on failure. After a success the turnings remain, so a ShortCuts is good for one
    // question.
    turned_[cell] = known;
    return false;
  }

  const PipeGrid& grid_;
  std::array<int, PipeGrid::kCells> turned_{};  // -1: as it likes
};

// On every map each level needs more taps than the one before, and there is no way around it.
TEST(PipeGrid, LevelsGrow) {
  support::Game game;
  game.EnterMap();
  for (const Row& map : Rows("Scene")) {
    int before = 0;
    for (const Row& offered : Rows("GameLevel", "scene", map.Id())) {
      if (offered.Text("group") != "pipes") continue;
      SCOPED_TRACE("level " + offered.Text("level"));
      const Row level("PipeLevel", offered.Int("level"));
      ASSERT_TRUE(level);
      const std::string& solved = level.Text("solved");
      const int taps = std::accumulate(solved.begin(), solved.end(), 0, [](int sum, char c) { return sum + c - '0'; });
      // Compares with the previous level and stores the new number in one step, so the rows must
      // come in the order of play.
      EXPECT_GT(taps, std::exchange(before, taps));
      EXPECT_FALSE(ShortCuts(LevelGrid(level)).Exist(taps));
      EXPECT_TRUE(ShortCuts(LevelGrid(level)).Exist(taps + 1));
    }
    EXPECT_GT(before, 0) << "no pipes on map " << map.Id();
  }
}

// From wherever the player has got to, the bought hints lead to the solution.
TEST(PipeGrid, HintsSolveEveryLevel) {
  support::Game game;
  game.EnterMap();
  std::mt19937 random(1);
  for (const Row& level : Rows("PipeLevel")) {
    SCOPED_TRACE("level " + level.Id());
    PipeGrid grid = LevelGrid(level);
    EXPECT_FALSE(grid.Joined());
    PipeGrid solved = grid;
    solved.Solve();
    EXPECT_TRUE(solved.Joined());
    EXPECT_EQ(solved.Hint(), -1);
    for (int start = 0; start < 50; ++start) {
      for (int tap = 0; tap < 40; ++tap) grid.Turn(static_cast<int>(random() % PipeGrid::kCells));
      // A hint puts one cell right, so there can't be more useful hints than cells.
      for (int hints = 0; !grid.Joined() && hints < PipeGrid::kCells; ++hints) {
        const int cell = grid.Hint();
        ASSERT_GE(cell, 0);
        ASSERT_FALSE(grid[cell].Right());
        while (!grid[cell].Right()) grid.Turn(cell);
      }
      ASSERT_TRUE(grid.Joined());
    }
  }
}

// The upper left of a board; what isn't named is empty.
PipeGrid Corner(std::vector<std::string> cells) {
  cells.resize(PipeGrid::kCells, "-");
  return {cells, std::string(PipeGrid::kCells, '0')};
}

TEST(PipeGrid, EachWaterFillsItsOwnTubs) {
  EXPECT_TRUE(Corner({"YHR", "YTL"}).Joined());
  const PipeGrid wrong = Corner({"YHR", "LR", "BTL"});
  EXPECT_FALSE(wrong.Joined());
  EXPECT_EQ(wrong[1].pieces[0].water, Water::Yellow);
  EXPECT_EQ(wrong[2].pieces[0].water, Water::None);
  EXPECT_EQ(Corner({"YHR", "LR", "BHL"})[1].pieces[0].water, Water::Blue) << "who comes last";
}

TEST(PipeGrid, TwoPipesInACellTurnTogether) {
  PipeGrid grid = Corner({"-", "YHD", "-", "-", "-", "BHR", "UR+DL", "BTL", "-", "-", "-", "YTU"});
  EXPECT_EQ(grid[6].pieces[0].water, Water::Yellow);
  EXPECT_EQ(grid[6].pieces[1].water, Water::Blue);
  EXPECT_FALSE(grid.Joined());
  grid.Turn(6);
  // Turned clockwise, UR becomes RD and touches only the two tubs, so it runs dry. DL becomes LU,
  // where both waters arrive, and blue, from the later tap, stays.
  EXPECT_EQ(grid[6].pieces[0].water, Water::None);
  EXPECT_EQ(grid[6].pieces[1].water, Water::Blue);
  PipeGrid crossing = Corner({"-", "YHD", "-", "-", "-", "BHR", "LR+UD", "BTL", "-", "-", "-", "YTU"});
  EXPECT_TRUE(crossing.Joined());
  crossing.Turn(6);
  // A crossing looks the same after a quarter turn, so it counts as right although the solution
  // says 0 turns.
  EXPECT_TRUE(crossing.Joined() && crossing[6].Right());
}

}  // namespace
