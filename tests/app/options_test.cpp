/*
 * Checks how command line words become an Options value: what is taken over, which defaults depend
 * on other options, and the exact texts of the errors. No game is started.
 */
#include "app/options.h"

#include <gtest/gtest.h>

namespace {

TEST(Options, AreTakenFromTheCommandLine) {
  const app::Options options =
      app::ParseOptions({"--headless", "--server", "host:6001", "--speed", "2.5", "--map", "101", "--no-ads"});
  EXPECT_TRUE(options.headless);
  EXPECT_EQ(options.server, "host:6001");
  EXPECT_EQ(options.speed, 2.5);
  EXPECT_EQ(options.map, "101");
  EXPECT_FALSE(options.ads);
}

TEST(Options, OnlyTheServerInsideKeepsUpWithTheMachine) {
  EXPECT_EQ(app::ParseOptions({"--headless"}).speed, 0);
  // Naming a server changes the default speed of a headless game from 0 to 1.
  EXPECT_EQ(app::ParseOptions({"--headless", "--server", "host:6001"}).speed, 1);
}

TEST(Options, OnlyWhoJustPlaysIsTaught) {
  EXPECT_EQ(app::ParseOptions({"--speed", "2"}).lesson, 0);
  EXPECT_EQ(app::ParseOptions({"--tap", "MailButton"}).lesson, 5);
  EXPECT_EQ(app::ParseOptions({"--headless"}).lesson, 5);
  // A lesson that is given wins over the 5 that --headless alone would bring.
  EXPECT_EQ(app::ParseOptions({"--headless", "--lesson", "3"}).lesson, 3);
}

TEST(Options, BadOnesAreNamed) {
  struct Case {
    std::vector<std::string> arguments;
    const char* message;
  };
  // The value "nan" has its own case because it compares false with both bounds, so a check for
  // too small or too large would let it pass. The port 70000 lies above 65535, the highest there
  // is.
  for (const Case& c : {Case{{"--fast"}, "The following argument was not expected: --fast"},
                        {{"--speed"}, "--speed: 1 required N missing"},
                        {{"--speed", "-1"}, "--speed: '-1' is no number from 0 to 10000"},
                        {{"--speed", "nan"}, "--speed: 'nan' is no number from 0 to 10000"},
                        {{"--seconds", "1e300"}, "--seconds: '1e300' is no number from 0 to 1000000000"},
                        {{"--server", "host"}, "--server: 'host' is no host:port"},
                        {{"--http", "host:70000"}, "--http: 'host:70000' is no host:port"},
                        {{"--look", "1,2"}, "--look: '1,2' is no place like 12,-30,20"},
                        {{"--map", "6"}, "--map: '6' is none of 1, 2, 3, 4, 5, 101"}}) {
    try {
      app::ParseOptions(c.arguments);
      // Reached only when nothing was thrown, which would otherwise let the case pass unnoticed.
      ADD_FAILURE() << c.message;
    } catch (const app::BadOption& error) {
      EXPECT_STREQ(error.what(), c.message);
    }
  }
}

}  // namespace
