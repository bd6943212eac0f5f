#include "spare/object_extensions.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/world.h"

using namespace ObjectExtensions;
using std::chrono::sys_days;
using std::chrono::year;

TEST(ObjectExtensions, PlacesRelativeToTheParentUnlessSaidOtherwise) {
  engine::Engine::Start({});
  const Ref<Object> parent = engine::NewObject("Parent"), child = engine::NewObject("Child", parent);
  parent->SetPosition({10, 0, 0});
  SetPosition(child, 1, 2, 3);
  EXPECT_EQ(child->LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(SetX(child, 5), Vec3(5, 2, 3));
  EXPECT_EQ(child->LocalPosition(), Vec3(-5, 2, 3));
  EXPECT_EQ(SetLocalY(child, 7), Vec3(-5, 7, 3));
}

TEST(ObjectExtensions, RectanglesThatTouchOverlap) {
  engine::Engine::Start({});
  const Ref<Object> a = engine::NewObject("A"), b = engine::NewObject("B");
  b->SetPosition({1, 0, 50});
  EXPECT_TRUE(Contains(a, b));
  b->SetPosition({1.01f, 0, 0});
  EXPECT_FALSE(Contains(a, b));
}

TEST(ObjectExtensions, DaysAndWeeks) {
  const DateTime sunday = sys_days(year(2026) / 3 / 1) + std::chrono::hours(23);
  const DateTime saturday = sunday + std::chrono::days(6), next = sunday + std::chrono::days(7);
  EXPECT_TRUE(IsSameWeek(sunday, saturday));
  EXPECT_FALSE(IsSameWeek(saturday, next));
  const int noon = GetHourStartOfDate(sunday, 12);
  EXPECT_EQ(ToTimeStamp(sunday) - noon, 11 * 3600);
  EXPECT_TRUE(IsSameDay(noon, noon + 12 * 3600 - 1));
  EXPECT_FALSE(IsSameDay(noon, noon + 12 * 3600));
}
