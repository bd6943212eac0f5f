/*
 * Pins down how the text helpers treat odd input as well as good.
 */
#include "spare/extensions.h"

#include <gtest/gtest.h>

using namespace ExtensionString;

TEST(SpareExtensions, ReadTexts) {
  EXPECT_TRUE(ToBoolTrueOrFalse("true") && ToBoolTrueOrFalse("True"));
  EXPECT_FALSE(ToBoolTrueOrFalse("false"));
  // Only "0" is expected to be false here; an empty text counts as true.
  EXPECT_TRUE(ToBoolNotZero("") && ToBoolNotZero("5"));
  EXPECT_FALSE(ToBoolNotZero("0"));
  EXPECT_EQ(ToVector3Array("1|2.5|-3", '|'), engine::Vec3(1, 2.5f, -3));
  // One unreadable part makes the whole vector zero.
  EXPECT_EQ(ToVector3Array("1|x|-3", '|'), engine::Vec3(0));
  EXPECT_EQ(ToQuaternion("1,2,3", ','), engine::Quat(1, 1, 2, 3));
  EXPECT_EQ(ToQuaternion("1,2", ','), engine::kNoTurn);
  EXPECT_TRUE(GetFilesPath("/no/such/folder").empty());
}

TEST(SpareExtensions, WritesFlatJson) {
  // An empty value is written as a single space, and below a backslash becomes a slash.
  EXPECT_EQ(CSExtensions::ToJsonData({{"a", "b"}, {"c", ""}}), R"({"a":"b","c":" "})");
  EXPECT_EQ(CSExtensions::ToJsonData({{"a", "x\\y"}}), R"({"a":"x/y"})");
  EXPECT_EQ(CSExtensions::ToJsonData({}), "{}");
}
