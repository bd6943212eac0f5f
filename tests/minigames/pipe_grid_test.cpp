#include "minigames/pipes/pipe_grid.h"

#include <gtest/gtest.h>

#include <random>

#include "frame/tables/row.h"
#include "tests/support/game.h"

// From wherever the player has got to, the bought hints lead to the solution.
TEST(PipeGrid, HintsSolveEveryLevel) {
  support::Game game;
  game.EnterMap();
  std::mt19937 random(1);
  const std::vector<Row> levels = Rows("PipeLevel");
  ASSERT_EQ(levels.size(), 5u);
  for (const Row& level : levels) {
    SCOPED_TRACE("level " + level.Id());
    PipeGrid grid(level.List("cells"), level.Text("solved"));
    EXPECT_FALSE(grid.Joined());
    PipeGrid solved = grid;
    solved.Solve();
    EXPECT_TRUE(solved.Joined());
    EXPECT_EQ(solved.Hint(), -1);
    for (int start = 0; start < 50; ++start) {
      for (int tap = 0; tap < 40; ++tap) grid.Turn(static_cast<int>(random() % PipeGrid::kCells));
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
