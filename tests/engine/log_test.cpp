/*
 * Checks that control characters in logged text are replaced, while letters, line breaks and tabs
 * survive.
 */
#include "engine/log.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Log, NothingFromOutsideSteersTheTerminal) {
  std::string written;
  SetLogSink([&](LogLevel, std::string_view text) { written = text; });
  LogWarning("{}", "钱 é\r\x1b[2J\x07\xc2\x9b\x7f\n\t.");
  SetLogSink({});
  EXPECT_EQ(written, "钱 é ?[2J???\n\t.");
}

}  // namespace engine
