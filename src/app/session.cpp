/*
 * Sets up the engine, decides which server the game plays on and moves the game forward by frames.
 * The constructor loads the first scene last, when the listeners and the server's address are in
 * place. Frame() adds its seconds to `played_`, from which the server inside takes its time, so
 * that server follows the frames and not the wall clock. QuickFrame() also tells it of each whole
 * second that passes.
 */
#include "app/session.h"

#include <fmt/format.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <random>

#include "devtools/devtools.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/outside.h"
#include "engine/scenes.h"
#include "frame/game_configs.h"
#include "net/local_clock.h"
#include "player/socket_manager.h"
#include "rules/time_zero.h"
#include "server/game_server.h"
#include "start/test_launcher.h"
#include "ui/platform/ad_manager.h"

namespace fs = std::filesystem;

namespace app {

namespace {

constexpr float kFrame = 1.f / 30;
constexpr int kLongestAnswer = 2000;  // milliseconds

// Names not listed here count as info; the command line lets only four through.
engine::LogLevel LevelOf(const std::string& name) {
  if (name == "warning") return engine::LogLevel::Warning;
  if (name == "error") return engine::LogLevel::Error;
  return name == "none" ? engine::LogLevel::None : engine::LogLevel::Info;
}

// The server inside writes where the game does, and no more than that.
void ShareLog(const std::string& level) {
  // Static, because spdlog refuses to register a second logger under the same name.
  static const auto log = spdlog::stderr_color_mt("server");
  log->set_pattern("%L %v");
  log->set_level(level == "none" ? spdlog::level::off : spdlog::level::from_str(level));
  spdlog::set_default_logger(log);
}

}  // namespace

// Found through the running program itself, so the working directory doesn't matter.
std::string DataFolder() { return (fs::read_symlink("/proc/self/exe").parent_path() / "data").string(); }

std::string UserFolder() {
  // A relative XDG_DATA_HOME is ignored. "/srv" gives "/srv/resort"; with neither variable usable
  // the folder lies under /tmp.
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return std::string(data) + "/resort";
  const char* home = std::getenv("HOME");
  return std::string(home && *home ? home : "/tmp") + "/.local/share/resort";
}

Session::Session(const Options& options) {
  engine::SetLogLevel(LevelOf(options.log));
  const std::string data = DataFolder();
  // Checked before the engine starts, so that a wrong installation ends in one clear line.
  if (!fs::exists(data + "/resources")) throw std::runtime_error(data + " holds no packed content");
  const std::string folder = options.data.empty() ? UserFolder() : options.data;
  std::error_code failed;
  fs::create_directories(folder, failed);
  if (failed) throw std::runtime_error(folder + " can't be used: " + failed.message());

  engine::Engine::Start({data + "/streaming", folder, data, folder + "/temporary"},
                        options.seed.value_or(std::random_device{}()));
  GameConfigs::ADVersion = options.ads;
  if (!options.http.empty()) {
    GameConfigs::ResServerUrl = "http://" + options.http + "/Quenby_CN";
    TestLauncher::UseLoadMode(AssetLoadMode::AssetBundler);
  }
  // Both are heard from before the first scene loads, as these messages are what sets the flags.
  On("Msg_Login", [this](const engine::Values&) { logged_in_ = true; });
  On("Msg_LoadingMapFinish", [this](const engine::Values&) { in_map_ = true; });
  if (!options.edit.empty()) devtools::OpenEditor(options.edit);
  // The editor and the export leave before a server is chosen or the loading scene is asked for.
  if (!options.edit.empty() || !options.export_tables.empty()) return;  // nothing is played
  if (options.cheats) devtools::ShowConsole();
  if (options.lesson == kAllLessons) TestLauncher::LeaveOutLessons();
  // The clock of another server knows nothing of these frames.
  if (options.Elsewhere() && options.speed > 0)
    LocalClock::Follow([speed = options.speed] { return LocalClock::Uptime() * speed; });
  // With both --login and --server given, the login address wins.
  if (!options.login.empty()) {
    AdManager::LoginServer = "http://" + options.login;
    SocketManager::UsePlatformLogin(options.login);
  } else if (options.server.empty()) {
    StartServer(options, folder);
  } else {
    SocketManager::UseServer(options.server);
  }
  engine::Scenes::Load("Loading");
}

Session::~Session() {
  // The engine goes first, so the server is still there while the game shuts down.
  engine::Engine::Stop();
  if (server_) server_->Stop();
}

// Both clocks follow the frames, whatever the speed.
void Session::StartServer(const Options& options, const std::string& folder) {
  ShareLog(options.log);
  server::Options settings;
  // Port 0 lets the system choose a free one; port() is asked for it after Start().
  settings.port = 0;
  settings.accounts = folder + "/accounts.db";
  settings.tables = {DataFolder() + "/tables"};
  settings.seed = options.seed;
  settings.map = options.map;
  settings.first_lesson = options.lesson;
  settings.cheats = options.cheats;
  settings.till = true;  // payments are played in this program
  // Whole seconds since kTimeZero at the start; later times are this plus what was played. After
  // 90 played seconds the server is 90 s further, however long they really took.
  const double started =
      std::floor(std::chrono::duration<double>(std::chrono::system_clock::now() - kTimeZero).count());
  // Reads a member of this session. `server_` is declared after `played_` and so destroyed before
  // it, which keeps the callback valid for as long as the server exists.
  settings.time = [this, started] { return started + played_; };
  server_ = std::make_unique<server::GameServer>(std::move(settings));
  constexpr const char* kName = "inside";
  // The settings that name the account may have got lost. It is handed over here, as others can connect to the server.
  const std::string account = server_->PlayersAccount(SocketManager::AccountAt(kName));
  if (!account.empty()) SocketManager::KeepAccount(kName, account);
  server_->Start();
  LocalClock::Follow(engine::Time::Real);
  SocketManager::UseServer(fmt::format("127.0.0.1:{}", server_->port()), kName);
}

void Session::Frame(float seconds) {
  played_ = played_ + seconds;
  engine::Engine::Frame(seconds);
}

void Session::QuickFrame() {
  if (engine::Outside::Due()) engine::Outside::WaitUntilNothingDue(kLongestAnswer);
  const double before = played_;
  Frame(kFrame);
  // From 0.98 to 1.01 the whole part goes from 0 to 1, so Second() is called; from 0.95 to 0.98 it
  // is not. Frame() by itself leaves this out.
  if (server_ && std::floor(played_) > std::floor(before)) server_->Second();
}

void Session::Sleep(double seconds) {
  // The clock is moved inside a callback that the server runs, and the engine gets no frame for
  // it. With another server there is nothing to move.
  if (server_) server_->Sleep([&] { played_ = played_ + seconds; });
}

bool Session::Running() const { return engine::Engine::Running(); }

}  // namespace app
