#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace server {

struct Options {
  std::string address = "127.0.0.1";
  int port = 6001;     // 0 = any free one
  int http_port = -1;  // -1 = none, 0 = any free one

  std::size_t most_connections = 256;

  std::filesystem::path accounts{};             // file; empty = players last as long as the server object
  std::vector<std::filesystem::path> tables{};  // folders of NAME.tsv, the last one counts; no game without them
  std::filesystem::path updates{};              // folder with version.txt, AssetInfo.txt, the manifest and the bundles

  std::string map{};     // id of the map where every player arrives, opened if need be; empty = where they left
  bool cheats = false;   // developer commands that give money
  bool till = false;     // packs of the store are given to whoever says that he has paid
  int first_lesson = 0;  // where the tutorial of a new player begins; 5 = done
  std::optional<std::uint64_t> seed{};  // of boxes, wheel and roulette; none = another one at each start
  double speed = 1;                     // of the server's clock; the client's --speed
  std::function<double()> time{};       // called on the server's thread; the system's clock when empty
};

// The game server, on a thread of its own. It can be stopped and started again: same port, same players.
class GameServer {
 public:
  // Reads tables and accounts; throws std::runtime_error when the accounts file can't be used.
  explicit GameServer(Options options);
  ~GameServer();

  // For the one player of a server inside the game: the account itself if it is known, else that of who played last;
  // empty when there is nobody. Only before the start.
  std::string PlayersAccount(const std::string& account);

  void Start();  // throws std::runtime_error when a port can't be had
  void Stop();

  // For a clock that runs faster than the system's: call it for each second of that clock, from the thread that starts
  // and stops the server. It comes back when what was due is done; the server's own seconds then count no more.
  void Second();
  // The players' computer slept: `pass` moves the clock on, and they are paid as if they had been away.
  void Sleep(const std::function<void()>& pass);

  int port() const;
  int http_port() const;  // -1 = none

 private:
  class Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace server
