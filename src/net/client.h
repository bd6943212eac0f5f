#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

namespace TestStub::Common {

// The game server's line connection. Connecting and receiving run on a thread of their own, sending on the caller's.
// Everything that happens arrives as one text at MessageHandler: whole reply lines, "0\r1" connected, "0\r0" not
// connected, "error\r<reason>" connection lost.
class Client {
 public:
  Client();
  ~Client();

  // Called from any thread, with the number of the connection that the text belongs to.
  std::function<void(const std::string& text, int connection)> MessageHandler;
  // Called after the lines of one read have been handed on.
  std::function<void()> ReadHandler;

  void BeginConnect(const std::string& host, int port);  // ends the connection there was
  bool Connected() const;
  int Connection() const { return number_; }  // connections are numbered from 1; 0 before the first

  void Send(const std::vector<std::string>& fields);   // nothing when not connected; never waits
  void Queue(const std::vector<std::string>& fields);  // goes out together with the next one that is sent
  void Flush();                                        // once a frame: what the server had no room for before
  void Close();

 private:
  class Link;
  struct Worker {
    std::thread thread;
    std::shared_ptr<std::atomic<bool>> done;
  };

  std::shared_ptr<Link> link_;  // empty when closed
  std::vector<Worker> workers_;
  int number_ = 0;
};

}  // namespace TestStub::Common
