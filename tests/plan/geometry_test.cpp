/*
 * Checks where a line enters a box or a ball, as a fraction of its length, and how high a tilted
 * box is at a point. Results above 1 mean that the line doesn't enter, which includes lines that
 * start inside.
 */
#include "tools/plan/geometry.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace plan {
namespace {

TEST(Geometry, LinesMeetBoxesAndBalls) {
  const Box wall{{0, 1, 5}, {4, 2, 1}, 0, 0, ""};
  const Box turned{{0, 1, 5}, {4, 2, 1}, 90, 0, ""};
  struct Case {
    const char* name = "";
    const Box& box;
    Vec from, to;
    double enter = 0;  // above 1: not at all
  };
  // The wall spans z from 4.5 to 5.5, so a line from 0 to 9 enters at 4.5 / 9 = 0.5. Turned by 90
  // degrees it spans 3 to 7, and 3 / 6 is 0.5 again.
  for (const Case& c :
       {Case{"through", wall, {0, 1, 0}, {0, 1, 9}, 0.5}, Case{"over", wall, {0, 2.1, 0}, {0, 2.1, 9}, 2},
        Case{"too short", wall, {0, 1, 0}, {0, 1, 4}, 2}, Case{"beside", wall, {2.1, 1, 0}, {2.1, 1, 9}, 2},
        Case{"from within", wall, {0, 1, 5}, {0, 1, 9}, 2}, Case{"turned", turned, {0, 1, 0}, {0, 1, 6}, 0.5},
        Case{"beside the turned one", turned, {1, 1, 0}, {1, 1, 9}, 2}}) {
    SCOPED_TRACE(c.name);
    // Misses are capped at 2, so one expected number fits them all.
    EXPECT_NEAR(std::min(c.box.Enter(c.from, c.to), 2.0), c.enter, 1e-9);
  }
  EXPECT_NEAR(EnterSphere({0, 0, 5}, 1, {0, 0, 0}, {0, 0, 8}), 0.5, 1e-9);
  EXPECT_GT(EnterSphere({1.1, 0, 5}, 1, {0, 0, 0}, {0, 0, 8}), 1);
  EXPECT_GT(EnterSphere({0, 0, 0.5}, 1, {0, 0, 0}, {0, 0, 8}), 1);  // starts inside
}

TEST(Geometry, ASlopeRisesWhereItPoints) {
  const Box slope{{0, 0, 0}, {4, 0.2, 10}, 90, -30, ""};  // up towards x
  // At x = 3 the middle is 3 * tan 30° = 1.73 high, and half the thickness adds about 0.12.
  EXPECT_GT(slope.TopAt(3, 0), 1.7);
  EXPECT_LT(slope.TopAt(-3, 0), -1.5);
  // The width of 4 reaches to z = 2, so nothing lies under z = 3 and the answer is far below any
  // floor.
  EXPECT_LT(slope.TopAt(0, 3), -1000);
}

}  // namespace
}  // namespace plan
