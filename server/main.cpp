#include <fmt/format.h>
#include <signal.h>
#include <spdlog/spdlog.h>
#include <sys/resource.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <stdexcept>
#include <string>

#include "server/game_server.h"

namespace {

constexpr const char* kHelp = R"(resort-server: the game server, for players on this machine or network

  --port N          game port (6001)
  --http N          also serve the update folder and the login address on this port
  --listen ADDRESS  address to listen on (127.0.0.1; 0.0.0.0 = every network)
  --tables DIR      game tables in place of those packed beside this program, one NAME.tsv each; may be given again
  --update DIR      folder with version.txt, AssetInfo.txt and the bundles
  --accounts FILE   where players are kept (accounts.db)
  --speed N         how fast the game's time runs (1)
  --cheats          allow developer commands that give money
  --till            give the packs of the store to whoever says that he has paid
  --log LEVEL       trace, debug, info, warn, error or off (info)
  --help            this text
)";

constexpr std::size_t kMostConnections = 2000;

// As many as players and downloads need.
void AllowOpenFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = std::min<rlim_t>(files.rlim_max, std::max<rlim_t>(files.rlim_cur, 2 * kMostConnections));
  setrlimit(RLIMIT_NOFILE, &files);
}

struct BadOption : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class T>
T Number(const std::string& option, const std::string& text, T least, T most) {
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !(number >= least && number <= most))
    throw BadOption(fmt::format("{} needs a number from {} to {}, not '{}'", option, least, most, text));
  return number;
}

void SetLogLevel(const std::string& name) {
  const auto level = spdlog::level::from_str(name);
  if (level == spdlog::level::off && name != "off") throw BadOption(fmt::format("--log doesn't know '{}'", name));
  spdlog::set_level(level);
}

std::string PackedTables() {
  std::ifstream file(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data/tables.json");
  return {std::istreambuf_iterator<char>(file), {}};
}

server::Options Read(int count, char** words) {
  server::Options options{
      .most_connections = kMostConnections, .accounts = "accounts.db", .packed_tables = PackedTables()};
  const std::map<std::string, std::function<void(const std::string&)>> with_value = {
      {"--port", [&](const std::string& text) { options.port = Number("--port", text, 0, 65535); }},
      {"--http", [&](const std::string& text) { options.http_port = Number("--http", text, 0, 65535); }},
      {"--listen", [&](const std::string& text) { options.address = text; }},
      {"--tables", [&](const std::string& text) { options.tables.push_back(text); }},
      {"--update", [&](const std::string& text) { options.updates = text; }},
      {"--accounts", [&](const std::string& text) { options.accounts = text; }},
      {"--speed", [&](const std::string& text) { options.speed = Number("--speed", text, 0.01, 10000.0); }},
      {"--log", SetLogLevel},
  };
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    if (word == "--cheats" || word == "--till") {
      (word == "--till" ? options.till : options.cheats) = true;
      continue;
    }
    const auto found = with_value.find(word);
    if (found == with_value.end()) throw BadOption(fmt::format("unknown option '{}', see --help", word));
    if (++i == count) throw BadOption(fmt::format("{} needs a value", word));
    found->second(words[i]);
  }
  return options;
}

}  // namespace

int main(int count, char** words) {
  for (int i = 1; i < count; ++i)
    if (std::string_view(words[i]) == "--help") {
      fmt::print("{}", kHelp);
      return 0;
    }
  // Taken by sigwait below; every thread inherits the mask.
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  signal(SIGPIPE, SIG_IGN);
  AllowOpenFiles();

  try {
    server::GameServer game(Read(count, words));
    game.Start();
    int signal = 0;
    sigwait(&ends, &signal);
    game.Stop();
    return 0;
  } catch (const BadOption& error) {
    fmt::print(stderr, "resort-server: {}\n", error.what());
    return 2;
  } catch (const std::exception& error) {
    fmt::print(stderr, "resort-server: {}\n", error.what());
    return 1;
  }
}
