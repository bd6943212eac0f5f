/*
 * Pins down how text from tables becomes numbers, switches, lists, vectors and enum members.
 * Numbers that can't be read turn into 0 without complaint, while a text that fits no enum member
 * throws.
 */
#include "frame/tables/extension_string.h"

#include <gtest/gtest.h>

GAME_ENUM(Animal, cat = 1, dog = 2, cow = 8, ox = 1001)

using namespace ExtensionString;

TEST(ExtensionString, ReadsNumbersLeniently) {
  struct Case {
    const char* text;
    int64_t whole;
    float real;
  };
  // Blanks around the number and one sign are accepted, but the text counts as a whole or not at
  // all: "12a" gives 0, not 12. Fractions and exponents are read by ToFloat alone.
  for (const Case& c : {Case{"", 0, 0}, Case{" 42 ", 42, 42}, Case{"+7", 7, 7}, Case{"-7", -7, -7}, Case{"+-7", 0, 0},
                        Case{"12a", 0, 0}, Case{"2.5", 0, 2.5f}, Case{"1e3", 0, 1000}, Case{"nan", 0, 0},
                        Case{"0x10", 0, 0}, Case{"1,000", 0, 0}, Case{"- 1", 0, 0}}) {
    SCOPED_TRACE(c.text);
    EXPECT_EQ(ToInt(c.text), c.whole);
    EXPECT_EQ(ToLong(c.text), c.whole);
    EXPECT_EQ(ToFloat(c.text), c.real);
  }
  // A number too large for an int becomes 0 instead of being clipped or wrapped.
  EXPECT_EQ(ToInt("99999999999"), 0);
  EXPECT_EQ(ToLong("99999999999"), 99999999999);
}

TEST(ExtensionString, ReadsSwitches) {
  for (const char* text : {"1", " 1", "+1", "01"}) EXPECT_TRUE(ToBool01(text)) << text;
  for (const char* text : {"", "2", "true"}) EXPECT_FALSE(ToBool01(text)) << text;
}

TEST(ExtensionString, ReadsListsAndVectors) {
  using List = std::vector<std::string>;
  EXPECT_EQ(ToStrArray("[a,b]"), (List{"a", "b"}));
  EXPECT_EQ(ToStrArray("ab"), List());
  // The first and last characters are cut off whatever they are, so "abc" leaves "b", and "ab"
  // leaves nothing and gives an empty list.
  EXPECT_EQ(ToStrArray("abc"), List{"b"});
  EXPECT_EQ(ToStrArray("[,]"), (List{"", ""}));
  EXPECT_EQ(ToStrArray2("1#2#", '#'), (List{"1", "2", ""}));

  EXPECT_EQ(ToVector("[1,2]"), engine::Vec4(1, 2, 0, 0));
  // An unreadable component becomes 0 and keeps its place, but more than four components turn the
  // whole vector into zeros.
  EXPECT_EQ(ToVector("[1,x,3]"), engine::Vec4(1, 0, 3, 0));
  EXPECT_EQ(ToVector("[1,2,3,4,5]"), engine::Vec4(0));
}

TEST(CSExtensions, ConvertsEnumMembers) {
  EXPECT_EQ(CSExtensions::EnumToString(Animal::ox), "ox");
  EXPECT_EQ(CSExtensions::EnumToString(static_cast<Animal>(99)), "");
  struct Case {
    const char* text;
    int value;
  };
  // Numbers pass even without a member of that value, as 5 shows, and listed names are combined: 1
  // and 2 make 3.
  for (const Case& c : {Case{"cow", 8}, Case{"1001", 1001}, Case{"5", 5}, Case{"cat, dog", 3}}) {
    SCOPED_TRACE(c.text);
    EXPECT_EQ(static_cast<int>(StringToEnum<Animal>(c.text)), c.value);
  }
  for (const char* wrong : {"", "Cow", "cow,", "pig"}) EXPECT_THROW(StringToEnum<Animal>(wrong), std::invalid_argument);
}
