/*
 * Plays the server's side of a connection on a thread of its own. Whatever touches the sockets,
 * the answers or the pause is posted to that thread by Impl::Run, and the calling test waits for
 * it, so this state needs no lock. The requests and the number of clients are read by the test
 * directly and stand under a mutex. A request is recorded first, which wakes WaitFor, and then
 * looked up among the answers; what is to be said goes through SendBytes, where pausing and
 * cutting happen.
 */
#include "tests/support/scripted_server.h"

#include <asio.hpp>
#include <condition_variable>
#include <future>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <thread>

#include "server/protocol.h"
#include "server/session.h"

namespace server {
namespace {

using asio::ip::tcp;

constexpr std::chrono::milliseconds kBetweenPieces{30};

// The cast matters: std::tolower is undefined for a negative char, which bytes above 127 can be.
std::string Lower(std::string text) {
  for (char& c : text) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return text;
}

// Ends each field with a \r, the last one too, and then the line with \r\n: "a010|5" becomes
// "a010\r5\r\r\n". "$echo" is replaced where it is a whole field, not inside a longer one.
std::string OnTheWire(const std::string& line, int echo) {
  std::string wire;
  for (std::string_view field : Split(line, '|')) {
    wire += field == "$echo" ? std::to_string(echo) : std::string(field);
    wire += '\r';
  }
  return wire + "\r\n";
}

}  // namespace

class ScriptedServer::Impl {
 public:
  // Listens before the thread starts, so that the port is known when the constructor returns. The
  // work guard keeps io_.run() from returning while there is nothing to wait for, as after Leave.
  explicit Impl(int port) : port_(port), work_(io_.get_executor()) {
    Listen();
    thread_ = std::thread([this] { io_.run(); });
  }

  // The order matters: the sockets are closed on their own thread, then the loop ends, and after
  // the join no handler can touch the sessions. Those whose end was not reported before the stop
  // may still be in the set.
  ~Impl() {
    Run([this] { Drop(true); });
    io_.stop();
    thread_.join();
    sessions_.clear();
  }

  // Runs it on the server's thread and waits, so that a test sees its effect with the next statement.
  void Run(const std::function<void()>& action) {
    std::promise<void> done;
    asio::post(io_, [&] {
      try {
        action();
        done.set_value();
      } catch (...) {
        done.set_exception(std::current_exception());
      }
    });
    // Waits, which keeps the captured references alive, and rethrows here what the action threw.
    // An answer function must not get here, by calling On or Send for instance: it runs on the
    // server's thread, which would wait for itself.
    done.get_future().get();
  }

  void Listen() {
    if (acceptor_) return;
    acceptor_.emplace(io_, tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port_)));
    // Port 0 is replaced by the one the system chose, so a later Return listens on the same.
    port_ = acceptor_->local_endpoint().port();
    Accept();
  }

  void Drop(bool leave) {
    if (leave) acceptor_.reset();
    // Loops over a copy, because Closed erases from sessions_ and may be called while the loop
    // runs.
    for (const auto& session : std::set(sessions_)) session->Close();
  }

  // While paused the bytes are kept, without a client they are dropped. With a cut of 4, ten bytes
  // go out as 4 at once and 6 after kBetweenPieces; a message no longer than the cut goes whole.
  void SendBytes(const std::string& bytes) {
    if (paused_) {
      kept_ += bytes;
      return;
    }
    if (!latest_) return;
    if (cut_ == 0 || cut_ >= bytes.size()) return latest_->Send(bytes);
    latest_->Send(bytes.substr(0, cut_));
    // The rest must not overtake what else goes out meanwhile.
    paused_ = true;
    kept_ = bytes.substr(cut_);
    auto pause = std::make_shared<asio::steady_timer>(io_, kBetweenPieces);
    pause->async_wait([this, pause](std::error_code) {
      // With the cut at 0 the rest goes out in one piece; otherwise it would be cut again and
      // again. The handler holds the timer, which would be cancelled if it were destroyed earlier.
      const std::size_t cut = std::exchange(cut_, 0);
      Resume();
      cut_ = cut;
    });
  }

  void Resume() {
    // Must come before SendBytes, which would only keep the bytes again.
    paused_ = false;
    const std::string kept = std::exchange(kept_, {});
    if (!kept.empty()) SendBytes(kept);
  }

  int port_;
  std::size_t cut_ = 0;
  bool paused_ = false;
  std::string kept_;
  std::map<std::string, std::function<Lines(const Fields&)>> answers_;

  mutable std::mutex mutex_;  // of the two below
  std::condition_variable changed_;
  std::vector<std::pair<Fields, bool>> received_;  // and whether WaitFor has returned it
  std::size_t clients_ = 0;

 private:
  void Accept() {
    acceptor_->async_accept([this](std::error_code error, tcp::socket socket) {
      // Resetting the acceptor cancels the pending accept; returning here ends the chain of Accept
      // calls until Listen begins a new one.
      if (error || !acceptor_) return;
      latest_ = std::make_shared<Session>(
          std::move(socket), Session::Events{.line = [this](Session&, std::string_view line) { Receive(line); },
                                             .closed = [this](Session& session) { Closed(session); }});
      sessions_.insert(latest_);
      latest_->Start();
      Note([this] { ++clients_; });
      Accept();
    });
  }

  void Closed(Session& session) {
    // No older client takes its place: until another connects, what is sent is dropped.
    if (latest_.get() == &session) latest_.reset();
    sessions_.erase(session.shared_from_this());
    Note([this] { --clients_; });
  }

  void Receive(std::string_view line) {
    Fields fields;
    for (std::string_view field : Split(line, '\r')) fields.emplace_back(field);
    Note([&] { received_.emplace_back(fields, false); });
    const auto found = answers_.find(Lower(fields[0]));
    if (found == answers_.end()) return;
    std::string answer;
    // All lines of an answer go out as one message, so CutAfter counts from the start of the
    // first.
    for (const std::string& text : found->second(fields)) answer += OnTheWire(text, Request(line).Echo());
    if (!answer.empty()) SendBytes(answer);
  }

  template <class F>
  void Note(F change) {
    {
      const std::lock_guard lock(mutex_);
      change();
    }
    changed_.notify_all();
  }

  asio::io_context io_{1};
  asio::executor_work_guard<asio::io_context::executor_type> work_;
  std::optional<tcp::acceptor> acceptor_;
  std::set<std::shared_ptr<Session>> sessions_;
  std::shared_ptr<Session> latest_;
  std::thread thread_;
};

ScriptedServer::ScriptedServer(int port) : impl_(std::make_unique<Impl>(port)) {}
// Defined here because the unique_ptr needs the complete Impl to delete it.
ScriptedServer::~ScriptedServer() = default;

int ScriptedServer::port() const { return impl_->port_; }

void ScriptedServer::On(const std::string& id, Lines answer) {
  On(id, [answer = std::move(answer)](const Fields&) { return answer; });
}

void ScriptedServer::On(const std::string& id, std::function<Lines(const Fields&)> answer) {
  // A later answer for the same id replaces the earlier one.
  impl_->Run([&] { impl_->answers_[Lower(id)] = std::move(answer); });
}

void ScriptedServer::Send(const std::string& line) {
  impl_->Run([&] { impl_->SendBytes(OnTheWire(line, 0)); });
}

void ScriptedServer::SendRaw(const std::string& bytes) {
  impl_->Run([&] { impl_->SendBytes(bytes); });
}

void ScriptedServer::CutAfter(std::size_t bytes) {
  impl_->Run([&] { impl_->cut_ = bytes; });
}

void ScriptedServer::Pause() {
  impl_->Run([&] { impl_->paused_ = true; });
}

void ScriptedServer::Resume() {
  impl_->Run([&] { impl_->Resume(); });
}

void ScriptedServer::Close() {
  impl_->Run([&] { impl_->Drop(false); });
}

void ScriptedServer::Leave() {
  impl_->Run([&] { impl_->Drop(true); });
}

void ScriptedServer::Return() {
  impl_->Run([&] { impl_->Listen(); });
}

std::vector<ScriptedServer::Fields> ScriptedServer::Received() const {
  const std::lock_guard lock(impl_->mutex_);
  std::vector<Fields> requests;
  for (const auto& [fields, taken] : impl_->received_) requests.push_back(fields);
  return requests;
}

std::vector<ScriptedServer::Fields> ScriptedServer::Received(const std::string& id) const {
  std::vector<Fields> requests = Received();
  std::erase_if(requests, [&](const Fields& fields) { return Lower(fields[0]) != Lower(id); });
  return requests;
}

void ScriptedServer::Forget() {
  const std::lock_guard lock(impl_->mutex_);
  impl_->received_.clear();
}

std::optional<ScriptedServer::Fields> ScriptedServer::WaitFor(const std::string& id,
                                                              std::chrono::milliseconds timeout) {
  std::unique_lock lock(impl_->mutex_);
  std::optional<Fields> found;
  // The condition is also tested before waiting, so a request that came earlier is found at once.
  // Taking marks it, so that of two equal requests the second call gets the second; Received still
  // lists both.
  impl_->changed_.wait_for(lock, timeout, [&] {
    for (auto& [fields, taken] : impl_->received_) {
      if (taken || Lower(fields[0]) != Lower(id)) continue;
      taken = true;
      found = fields;
      return true;
    }
    return false;
  });
  return found;
}

bool ScriptedServer::WaitForClient(std::chrono::milliseconds timeout) {
  std::unique_lock lock(impl_->mutex_);
  return impl_->changed_.wait_for(lock, timeout, [&] { return impl_->clients_ > 0; });
}

}  // namespace server
