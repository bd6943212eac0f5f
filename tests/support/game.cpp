/*
 * Runs a session frame by frame and lets a test watch it from outside. What the test learns of
 * requests comes from the log: the sink passes each line to Note, which sorts it into sent_ or
 * log_, and Sent and TakeLog hand these lists over and empty them. Step and Await measure game
 * time by Time::Real and are what moves the game on.
 */
#include "tests/support/game.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "app/finger.h"
#include "display/display.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/names.h"
#include "engine/ui.h"
#include "player/global_data_manater.h"
#include "tests/server/client.h"
#include "tests/support/fresh_folder.h"
#include "ui/find_widget.h"

namespace support {

namespace {

constexpr std::string_view kSent = "Socket----:send:", kHeartbeat = "9998";

// The line with which the real server lets a new player in, as a script writes it.
std::string Welcome() {
  // Port 0 lets the system choose a free one. This server lives only until the line has been read.
  server::GameServer server({.port = 0, .tables = {app::DataFolder() + "/tables"}, .first_lesson = 5});
  server.Start();
  std::string line;
  for (const std::string& field : Client(server.port()).LogIn()) line += (line.empty() ? "" : "|") + field;
  return line;
}

std::unique_ptr<server::ScriptedServer> NewScript() {
  auto script = std::make_unique<server::ScriptedServer>();
  script->On("7000", {Welcome()});
  script->On("9998", {"a003|$echo"});
  return script;
}

}  // namespace

Game::Game(app::Options options, Peer peer) : options_(std::move(options)) {
  options_.log = "info";  // Sent() reads it
  // A fixed seed unless the test gives one, so that runs can be repeated.
  if (!options_.seed) options_.seed = 1;
  if (options_.data.empty()) options_.data = FreshFolder();
  if (peer == Scripted) {
    script_ = NewScript();
    // Has to be known before the session is made from the options.
    options_.server = "127.0.0.1:" + std::to_string(script_->port());
  }
  // Set before the session, so that its first lines are noted too.
  engine::SetLogSink([this](engine::LogLevel level, std::string_view text) { Note(level, text); });
  session_ = std::make_unique<app::Session>(options_);
}

Game::~Game() {
  // The sink goes last: it refers to this object, and the session may still log while it ends.
  display_.reset();
  session_.reset();
  engine::SetLogSink({});
}

void Game::Step(float seconds) {
  for (const double end = Time::Real() + seconds; Time::Real() < end;) session_->QuickFrame();
}

bool Game::Await(const std::function<bool()>& test, float seconds) {
  for (const double end = Time::Real() + seconds; Time::Real() < end && session_->Running();) {
    // A frame comes before each look, so one runs even if the test already holds. A session that
    // has stopped ends the wait early.
    session_->QuickFrame();
    if (test()) return true;
  }
  return false;
}

bool Game::Await(const std::string& message, float seconds) {
  bool heard = false;
  On(message, [&heard](const Values&) { heard = true; });
  Await([&heard] { return heard; }, seconds);
  // The listener refers to a local variable, so it must be gone before this returns.
  StopListening(message);
  return heard;
}

void Game::EnterMap() {
  GlobalDataManater::Instance().HasShowedUI = true;  // no page greets the player
  ASSERT_TRUE(Await([this] { return session_->InMap(); })) << "no map";
}

void Game::Tap(const std::string& widget) {
  const std::string obstacle = app::Tap(*session_, widget);
  ASSERT_EQ(obstacle, "");
}

std::string Game::Text(const std::string& widget) {
  // A widget that is missing or has no text gives "", so a check for "" can't tell these from an
  // empty one.
  const Ref<Object> object = FindWidget(widget);
  const Ref<engine::Text> text = object ? object->GetInChildren<engine::Text>() : nullptr;
  return text ? text->GetText() : "";
}

void Game::Picture(const std::string& file) {
  if (!display_) {
    const auto [width, height] = app::ParseSize(options_.size);
    display_ = std::make_unique<display::Display>(display::Display::Settings{"", width, height, true});
    session_->QuickFrame();  // places the widgets anew
  }
  display_->SavePicture(file);
}

void Game::Note(engine::LogLevel level, std::string_view text) {
  if (text.starts_with("fire error:")) ADD_FAILURE() << text;
  std::lock_guard hold(lock_);
  if (!text.starts_with(kSent)) {
    log_.push_back({level, std::string(text)});
    return;
  }
  // "Socket----:send:7080\r5" becomes "7080 5". A request that begins with 9998 is dropped.
  std::string request(text.substr(kSent.size()));
  std::ranges::replace(request, '\r', ' ');
  if (!request.starts_with(kHeartbeat)) sent_.push_back(std::move(request));
}

std::vector<std::string> Game::Sent() {
  std::lock_guard hold(lock_);
  // Takes the list and leaves an empty one in a single step under the lock, so no request is lost
  // or given twice.
  return std::exchange(sent_, {});
}

std::vector<std::string> Game::TakeLog(engine::LogLevel lowest) {
  std::lock_guard hold(lock_);
  std::vector<std::string> lines;
  for (Line& line : std::exchange(log_, {}))
    if (line.level >= lowest) lines.push_back(std::move(line.text));
  return lines;
}

}  // namespace support
