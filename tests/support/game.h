#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "app/session.h"
#include "engine/log.h"
#include "frame/buses/msg_listener.h"
#include "server/game_server.h"
#include "tests/support/scripted_server.h"

namespace display {
class Display;
}

namespace support {

// The whole game without a window, from its loading scene on, in a data folder of its own. One a process. A message on
// the bus that a receiver can't handle fails the test.
//   Game game;                                     // with the real server
//   game.EnterMap();
//   game.Tap("Button_mail");
//   EXPECT_THAT(game.Sent(), ElementsAre("7080 5"));
class Game : private MsgListener {
 public:
  enum Peer { Real, Scripted };
  explicit Game(app::Options options = {}, Peer peer = Real);
  ~Game() override;

  void Step(float seconds);
  // Steps until the test holds, or until the bus carries the message; false when so much game time has passed.
  bool Await(const std::function<bool()>& test, float seconds = 60);
  bool Await(const std::string& message, float seconds = 60);
  void EnterMap();

  // Widgets are named as for engine::Find; "Content#2/Button_buy" is the button in the second row of a list. A tap is a
  // real one: it fails the test when the widget is not in sight or another one covers it.
  void Tap(const std::string& widget);
  static std::string Text(const std::string& widget);  // its own, or the first one below
  void Picture(const std::string& file);               // what a player would see now, as PNG; for your eyes

  // What the server got since the last call, as "7022 201 20100"; of a login only the id. Heartbeats are left out.
  std::vector<std::string> Sent();
  // Everything else that was logged since the last call, from this level on.
  std::vector<std::string> TakeLog(engine::LogLevel lowest = engine::LogLevel::Info);

  server::GameServer& real() { return *session_->Server(); }  // can be stopped and started
  // Lets a new player in and answers the heartbeat; the rest is up to the test:
  //   Game game({}, Game::Scripted);
  //   game.script().On("7080", {"a080|$echo|5|2"});
  server::ScriptedServer& script() { return *script_; }
  const std::string& folder() const { return options_.data; }

 private:
  struct Line {
    engine::LogLevel level;
    std::string text;
  };
  void Note(engine::LogLevel level, std::string_view text);

  app::Options options_;
  std::mutex lock_;  // of the lists
  std::vector<Line> log_;
  std::vector<std::string> sent_;
  std::unique_ptr<server::ScriptedServer> script_;
  std::unique_ptr<app::Session> session_;
  std::unique_ptr<display::Display> display_;  // made for the first picture
};

}  // namespace support
