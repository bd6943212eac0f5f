/*
 * Runs the packer from the command line, with mistakes on the error stream and notes on the
 * standard one. The exit code is 0 when something was packed, even if --skip-bad left items out, 1
 * when not, and 2 for wrong arguments.
 */
#include <fmt/format.h>

#include <cstring>

#include "engine/log.h"
#include "tools/pack/packer.h"

int main(int count, char** arguments) try {
  pack::Options options;
  if (count > 1 && std::strcmp(arguments[1], "--skip-bad") == 0) {
    options.skip_bad = true;
    // Shifts the rest, so that the two folders are at 1 and 2 either way.
    --count;
    ++arguments;
  }
  if (count != 3) {
    fmt::print(stderr, "usage: resort-pack [--skip-bad] CONTENT_DIR OUT_DIR\n");
    return 2;
  }
  options.content = arguments[1];
  options.out = arguments[2];
  engine::SetLogLevel(engine::LogLevel::Error);
  const pack::Report report = pack::Pack(options);
  if (!report.mistakes.empty()) fmt::print(stderr, "{}\n", report.mistakes);
  if (!report.notes.empty()) fmt::print("{}\n", report.notes);
  if (!report.packed) return 1;
  fmt::print("{} bundles, {} files written\n", report.bundles, report.written);
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "resort-pack: {}\n", error.what());
  return 1;
}
