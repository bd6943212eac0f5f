#pragma once

#include <array>
#include <asio.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace server {

// One connection: cuts what comes in into lines and sends what goes out, in order, without waiting for slow readers.
// A peer that sends endless lines or reads nothing is dropped.
class Session : public std::enable_shared_from_this<Session> {
 public:
  struct Events {
    std::function<void(Session&, std::string_view line)> line;
    std::function<void(Session&)> closed;  // once, whatever the reason
  };

  static inline std::chrono::seconds LongestSilence{90};  // of a player, whose game sends a heartbeat every 30 s

  Session(asio::ip::tcp::socket socket, Events events);

  void Start();
  void Send(std::string_view text);
  void Close(std::string_view last = {});  // which the peer gets if it can take it at once

  std::string Peer() const { return peer_; }
  std::chrono::steady_clock::time_point Opened() const { return opened_; }
  std::chrono::steady_clock::time_point Heard() const { return heard_; }  // its last whole line

  int player = 0;                  // number of the player who logged in here, 0 = nobody yet
  std::string held;                // answers that wait until what they tell is saved
  std::vector<std::string> asked;  // the requests that they answer

 private:
  void Read();
  void Write();
  void TakeLines();

  asio::ip::tcp::socket socket_;
  Events events_;
  std::string peer_;
  std::chrono::steady_clock::time_point opened_ = std::chrono::steady_clock::now(), heard_ = opened_;
  std::array<char, 16384> chunk_{};
  std::string received_;
  std::string waiting_, writing_;
  bool closed_ = false;
};

}  // namespace server
