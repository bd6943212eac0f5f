/*
 * Feeds the helpers that turn numbers into shown text with tables of inputs and compares the
 * strings they return. No engine or fixture is started.
 */
#include "frame/tables/number_format.h"

#include <gtest/gtest.h>

#include "frame/tables/formula_helper.h"
#include "frame/tables/short_text.h"

TEST(NumberFormat, FollowsThePattern) {
  struct Case {
    const char* pattern;
    float value;
    const char* text;
  };
  // A half goes away from zero: -5.25 is exact in binary and gives "-05.3". A value that rounds to
  // zero loses its sign, so -0.04 gives "0".
  for (const Case& c : {Case{"0.#", 12.34f, "12.3"}, Case{"0.#", -0.04f, "0"}, Case{"0,0.##", 5, "05"},
                        Case{"0,0.##", 1234.5f, "1,234.5"}, Case{"0,0.##", 12.675f, "12.68"}, Case{"#,0.0#", 6, "6.0"},
                        Case{"0,0", 1234567, "1,234,567"}, Case{"0,0.0", -5.25f, "-05.3"}, Case{"0.#", 9.96f, "10"},
                        Case{"00", 7, "07"}}) {
    SCOPED_TRACE(c.pattern);
    EXPECT_EQ(FormatNumber(c.pattern, c.value), c.text);
  }
  EXPECT_EQ(FormatNumber("0", 1e17), "100000000000000000");
  EXPECT_EQ(CashText(9.54f), "9.5");
  EXPECT_EQ(CashText(1234.56f), "1,234.56");
  EXPECT_EQ(CashText(1234.56f, true), "1,235");
}
TEST(ShortNumber, KeepsTwoDigitsOfThousands) {
  // From 10000 on, digits past the hundredths of a thousand are cut, not rounded: 12345 gives
  // 12.34k. From a million the thousands are grouped by a dot too, hence 1.234.56k.
  const std::pair<int, const char*> cases[] = {
      {-20000, "-20000"},        {9999, "9999"},         {10000, "10k"},      {10009, "10k"},
      {10090, "10.09k"},         {12300, "12.3k"},       {12345, "12.34k"},   {999999, "999.99k"},
      {1000000, "1.000k"},       {1000090, "1.000.09k"}, {1230000, "1.230k"}, {1234567, "1.234.56k"},
      {2000000000, "2.000.000k"}};
  for (const auto& [value, text] : cases) EXPECT_EQ(ShortNumber(value), text);
}

TEST(FillIn, PutsValuesInTheirPlaces) {
  // Text that was put in isn't scanned again, so the inserted "{1}" survives. "{2}" has no value
  // and stays as written.
  EXPECT_EQ(FillIn("{1}: {0} of {0}{2}{", {"{1}", "b"}), "b: {1} of {1}{2}{");
  EXPECT_EQ(FillIn("", {"a"}), "");
  EXPECT_EQ(FillIn("Left: {0}", {"5"}), "Left: 5");
}

TEST(FormulaHelper, ShowsAtMostFiveDigits) {
  struct Case {
    int64_t number;
    const char* text;
  };
  // INT64_MAX divided by 1000 five times leaves 9223, so AA is the fifth unit.
  for (const Case& c : {Case{0, "0"}, Case{99999, "99999"}, Case{100000, "100K"}, Case{99999999, "99999K"},
                        Case{100000000, "100M"}, Case{INT64_MAX, "9223AA"}, Case{-5, "-5"}})
    EXPECT_EQ(FormulaHelper::ToUnitString(c.number), c.text);
  // Units 30 and 31 are joined to show the letters carrying over from AZ to BA.
  EXPECT_EQ(FormulaHelper::GetUnit(30) + FormulaHelper::GetUnit(31), "AZBA");
  EXPECT_EQ(FormulaHelper::GetUnitWithAazz(700), "ZY");
  EXPECT_EQ(FormulaHelper::GetUnitWithKmb(7), "T");
}
