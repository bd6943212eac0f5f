#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "app/options.h"
#include "frame/buses/msg_listener.h"

namespace server {
class GameServer;
}

namespace app {

// One run of the game from its first scene on, with a game server inside when the options name no other.
//   Session session(options);
//   while (session.Running()) session.Frame(1.f / 60);
class Session : private MsgListener {
 public:
  explicit Session(const Options& options);  // throws std::runtime_error with one clear line
  ~Session() override;

  void Frame(float seconds);
  // For runs that don't keep to the clock: waits until nothing is due from the world outside, then a 30th of a second.
  // The server inside works by these seconds.
  void QuickFrame();
  void Sleep(double seconds);  // that passed without a frame: the resort went on
  bool Running() const;
  bool LoggedIn() const { return logged_in_; }
  server::GameServer* Server() const { return server_.get(); }  // the one inside; null with another
  bool InMap() const { return in_map_; }                        // a map's scene is built and alive

 private:
  void StartServer(const Options& options, const std::string& folder);

  std::atomic<double> played_ = 0;  // seconds, for the clock of the server inside
  std::unique_ptr<server::GameServer> server_;
  bool logged_in_ = false, in_map_ = false;
};

std::string DataFolder();  // content as it was packed, beside the program
std::string UserFolder();  // where the user's own files are kept unless told otherwise

}  // namespace app
