/*
 * Fills server::Options from the command line, then runs one GameServer until a signal ends it.
 * Defaults are set first, Describe binds the options to that struct, and parsing overwrites what
 * was given. Signals are blocked before the server is made, because main waits for them itself and
 * then stops the server in order. The exit code is 0 after the help text or an ordinary stop, 2
 * for a bad command line and 1 when the server throws.
 */
#include <fmt/format.h>
#include <signal.h>
#include <spdlog/spdlog.h>
#include <sys/resource.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <utility>

#include "server/game_server.h"
#include "server/number_check.h"

namespace {

constexpr std::size_t kMostConnections = 2000;

// As many as players and downloads need.
void AllowOpenFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // Raises the soft limit to 4000, but not above the hard one: 1024 with a hard limit of 3000
  // becomes 3000. A soft limit that is higher already stays.
  files.rlim_cur = std::min<rlim_t>(files.rlim_max, std::max<rlim_t>(files.rlim_cur, 2 * kMostConnections));
  setrlimit(RLIMIT_NOFILE, &files);
}

// The options keep references into `options`, so it must live until the parse is over. What isn't
// given keeps the value it had.
void Describe(CLI::App& app, server::Options& options) {
  const auto add = [&app](const char* name, auto& value, const char* kind, const char* help) {
    return app.add_option(name, value, help)->type_name(kind);
  };
  // Reaches only options added after it, so it stands first. Of "--port 1 --port 2" the last one
  // counts instead of being an error.
  app.option_defaults()->take_last();
  app.get_formatter()->column_width(22);
  app.set_help_flag("-h,--help", "this text");
  add("--port", options.port, "N", "game port (6001)")->check(server::NumberFrom(0, 65535));
  add("--http", options.http_port, "N", "also serve the update folder and the login address on this port")
      ->check(server::NumberFrom(0, 65535));
  add("--listen", options.address, "ADDRESS", "address to listen on (127.0.0.1; 0.0.0.0 = every network)");
  // The trigger runs the callback at each use of the option. Without it take_last would leave only
  // the last folder.
  app.add_option_function<std::string>(
         "--tables", [&](const std::string& folder) { options.tables.emplace_back(folder); },
         "game tables in place of those packed beside this program, one NAME.tsv each; may be given again")
      ->type_name("DIR")
      ->trigger_on_parse();
  add("--update", options.updates, "DIR", "folder with version.txt, AssetInfo.txt and the bundles");
  add("--accounts", options.accounts, "FILE", "the .db file where players are kept (accounts.db)");
  add("--speed", options.speed, "N", "how fast the game's time runs (1)")->check(server::NumberFrom(0.01, 10000));
  app.add_flag("--cheats", options.cheats, "allow developer commands that give money");
  app.add_flag("--till", options.till, "give the packs of the store to whoever says that he has paid");
  app.add_option_function<std::string>(
         "--log", [](const std::string& name) { spdlog::set_level(spdlog::level::from_str(name)); },
         "trace, debug, info, warn, error or off (info)")
      ->type_name("LEVEL")
      ->check(CLI::IsMember({"trace", "debug", "info", "warn", "error", "off"}).description(""));
}

}  // namespace

int main(int count, char** words) {
  server::Options options{.most_connections = kMostConnections, .accounts = "accounts.db"};
  // The link names the running program, so the tables are found from whatever folder it was
  // started in.
  const std::filesystem::path packed = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data/tables";
  // Added before the parse, so folders given with --tables stand behind it in the list.
  if (std::filesystem::exists(packed)) options.tables.push_back(packed);
  CLI::App app("the game server, for players on this machine or network", "resort-server");
  Describe(app, options);
  try {
    // CallForHelp is a ParseError too, so it has to be caught first, or asking for help would end
    // with 2.
    app.parse(count, words);
  } catch (const CLI::CallForHelp&) {
    fmt::print("{}", app.help());
    return 0;
  } catch (const CLI::ParseError& error) {
    fmt::print(stderr, "resort-server: {}\n", error.what());
    return 2;
  }

  // Taken by sigwait below; every thread inherits the mask.
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGINT, SIGTERM}) sigaddset(&ends, signal);
  struct sigaction hangup {};
  // With no new action given this only reads the present one.
  sigaction(SIGHUP, nullptr, &hangup);
  if (hangup.sa_handler != SIG_IGN) sigaddset(&ends, SIGHUP);  // ignored by nohup: it outlives its terminal
  // Must come before the server is made: a thread started earlier would not have the mask, and a
  // SIGTERM delivered there would end the process at once.
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  // Writing to a connection that the other side closed then fails with an error instead of ending
  // the process.
  signal(SIGPIPE, SIG_IGN);
  AllowOpenFiles();

  try {
    server::GameServer game(std::move(options));
    game.Start();
    int signal = 0;
    // A signal that came while the server was starting has been held back and is taken here, so
    // Stop still runs.
    sigwait(&ends, &signal);
    game.Stop();
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "resort-server: {}\n", error.what());
    return 1;
  }
}
