#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace server {

// The far end of a client under test: a real socket that answers as the test says. Lines are written with '|' for the
// separator and without their end: "a010|28713|0|zuan|130".
class ScriptedServer {
 public:
  using Fields = std::vector<std::string>;
  using Lines = std::vector<std::string>;

  explicit ScriptedServer(int port = 0);  // 0 = any free one; listens at once
  ~ScriptedServer();

  int port() const;

  // What a request gets from now on, every time it comes; the id is compared without case. In an answer "$echo" is the
  // request's id as the client expects it back. Requests without an answer are only recorded.
  void On(const std::string& id, Lines answer);
  void On(const std::string& id, std::function<Lines(const Fields& request)> answer);  // on the server's thread

  // To the client that connected last.
  void Send(const std::string& line);
  void SendRaw(const std::string& bytes);

  // Answers from now on go out in two pieces, cut after this many bytes; the second follows a little later.
  void CutAfter(std::size_t bytes);
  // While paused nothing is answered; it all follows at the end of the pause.
  void Pause();
  void Resume();

  void Close();   // drops the clients and goes on listening
  void Leave();   // drops the clients and listens no more
  void Return();  // on the same port

  // What the clients sent, in order.
  std::vector<Fields> Received() const;
  std::vector<Fields> Received(const std::string& id) const;
  void Forget();
  // The next request with this id that no earlier call has returned; nothing when the time is over.
  std::optional<Fields> WaitFor(const std::string& id, std::chrono::milliseconds timeout = std::chrono::seconds(5));
  bool WaitForClient(std::chrono::milliseconds timeout = std::chrono::seconds(5));  // one is connected

 private:
  class Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace server
