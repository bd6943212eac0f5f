/*
 * Reads the options, then prints the help, exports tables or plays, and turns the outcome into the
 * exit code.
 */
#include <fmt/format.h>

#include "app/headless.h"
#include "app/options.h"
#include "app/session.h"
#include "app/windowed.h"
#include "devtools/devtools.h"

int main(int count, char** arguments) {
  try {
    const app::Options options = app::ParseOptions({arguments + 1, arguments + count});
    if (options.help) {
      fmt::print("{}", app::HelpText());
      return 0;
    }
    app::Session session(options);
    if (!options.export_tables.empty()) {
      for (const std::string& file : devtools::ExportTables(options.export_tables)) fmt::print("{}\n", file);
      return 0;
    }
    // A picture needs the display that PlayWindowed() creates, even when the run itself is
    // headless.
    const bool draws = !options.headless || !options.screenshot.empty();
    return draws ? app::PlayWindowed(session, options) : app::PlayHeadless(session, options);
  } catch (const app::BadOption& error) {
    // BadOption is a std::runtime_error, so its handler has to stand first.
    fmt::print(stderr, "{}\n", error.what());
    return 2;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
