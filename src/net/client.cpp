/*
 * Runs a line-based TCP connection, with a new Link and worker thread for each BeginConnect. The
 * worker connects, then reads, cuts the bytes into lines and hands them to the handler until the
 * link closes or fails. Sending happens on the caller's thread and never blocks. The threads meet
 * in state_: once it is Closed, the worker stops at its next check. link_ and unsent_ have no
 * lock, so the Client's methods belong on one thread.
 */
#include "net/client.h"

#include <fmt/ranges.h>
#include <sys/socket.h>

#include <algorithm>
#include <array>
#include <asio.hpp>
#include <cerrno>
#include <chrono>
#include <mutex>

#include "engine/log.h"
#include "frame/log_util_zelb.h"
#include "net/line_cutter.h"
#include "rules/protocol.h"

namespace TestStub::Common {

using asio::ip::tcp;

namespace {
constexpr std::chrono::seconds kLongestAttempt(10);  // to connect
constexpr size_t kMostUnsent = 1 << 20;              // bytes; a server that reads no more is lost
}  // namespace

// One connection from its first attempt to its end. The worker thread runs Work; Flush and Close come from the main
// thread and only use what the system allows beside a blocked read.
class Client::Link : public std::enable_shared_from_this<Client::Link> {
 public:
  // Copies the handlers, so handlers set on the Client later reach only the next connection.
  Link(const Client& owner, int number)
      : handler_(owner.MessageHandler), read_handler_(owner.ReadHandler), number_(number) {}

  void Work(const std::string& host, int port) {
    const bool connected = Connect(host, port);
    // An attempt that was closed meanwhile ends silently, without even a "0\r0".
    if (Closed()) return;
    engine::LogInfo("OnConnectCallback:");
    Tell(connected ? "0\r1" : "0\r0");
    if (connected) Receive();
  }

  bool Up() const { return state_ == State::Up; }

  void Queue(const std::string& line) { unsent_ += line; }

  // Sends what the system takes at once; the rest waits for the next call.
  std::error_code Flush() {
    if (unsent_.empty()) return {};
    const ssize_t sent = ::send(socket_.native_handle(), unsent_.data(), unsent_.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    // These errors mean that nothing was taken this time; the text stays queued for the next call.
    if (sent < 0 && errno != EAGAIN && errno != EWOULDBLOCK && errno != EINTR) return {errno, std::system_category()};
    if (sent > 0) unsent_.erase(0, static_cast<size_t>(sent));
    // Judged after sending, so only what the system refused counts towards the limit of 1048576
    // bytes.
    return unsent_.size() > kMostUnsent ? asio::error::no_buffer_space : std::error_code();
  }

  void Close() {
    std::lock_guard hold(lock_);
    std::error_code ignored;
    // The exchange lets only one caller find Up. During an attempt the socket is the worker's, and
    // stopping io_ is enough.
    if (state_.exchange(State::Closed) == State::Up)
      socket_.shutdown(tcp::socket::shutdown_both, ignored);  // ends a blocked read
    io_.stop();                                               // ends an attempt
  }

  void Tell(const std::string& text) {
    if (handler_) handler_(text, number_);
    if (read_handler_) read_handler_();
  }

 private:
  enum class State { Connecting, Up, Closed };

  bool Closed() const { return state_ == State::Closed; }

  bool Connect(const std::string& host, int port) {
    bool connected = false;
    LookUp(host, port, [&](const tcp::resolver::results_type& found) {
      asio::async_connect(socket_, found, [&](std::error_code failed, const tcp::endpoint&) { connected = !failed; });
    });
    io_.run_for(kLongestAttempt);
    // Either Close came first and the attempt is dropped, or Up is set first and Close shuts the
    // socket down. Without the lock, Up could overwrite Closed.
    std::lock_guard hold(lock_);
    if (!connected || Closed()) return false;
    std::error_code ignored;
    socket_.set_option(tcp::no_delay(true), ignored);
    state_ = State::Up;
    return true;
  }

  // A name server that doesn't answer can't be interrupted, so nobody waits for this thread.
  void LookUp(const std::string& host, int port, std::function<void(const tcp::resolver::results_type&)> then) {
    // self keeps the Link alive for a late answer, and the work guard keeps run_for waiting for
    // it. After a failed look-up nothing is posted, and the guard's release lets run_for return
    // early.
    std::thread([self = shared_from_this(), work = asio::make_work_guard(io_), host, port, then = std::move(then)] {
      asio::io_context own;
      std::error_code error;
      const auto found = tcp::resolver(own).resolve(host, std::to_string(port), error);
      if (!error) asio::post(self->io_, [then, found] { then(found); });
    }).detach();
  }

  void Receive() {
    LineCutter cutter;
    std::array<char, 16384> bytes{};
    for (;;) {
      std::error_code error;
      const size_t count = socket_.read_some(asio::buffer(bytes), error);
      // Close wakes the read with an error or end of stream; that is no lost connection, so
      // nothing is told.
      if (Closed()) return;
      if (error) return End(error);
      for (const std::string& line : cutter.Feed({bytes.data(), count}))
        if (handler_) handler_(line, number_);
      if (read_handler_) read_handler_();
      // Asked after the handing on, so complete lines that came before the endless one still
      // arrive.
      if (cutter.TooLong()) return End(asio::error::message_size);
    }
  }

  void End(const std::error_code& error) {
    // Closing first means that the link is no longer Up when the handler hears of the loss.
    Close();
    if (error == asio::error::eof) {
      LogUtil_zelb::LogSocket("connection closed.");
      Tell("error\rserver disconnected!");
    } else {
      Tell("error\r" + error.message() + "\rreceive");
    }
  }

  const std::function<void(const std::string&, int)> handler_;
  const std::function<void()> read_handler_;
  const int number_;
  asio::io_context io_;
  tcp::socket socket_{io_};
  std::string unsent_;  // the main thread's
  std::mutex lock_;     // between the end of an attempt and Close
  std::atomic<State> state_ = State::Connecting;
};

Client::Client() = default;

Client::~Client() {
  Close();
  // Close has ended the blocking calls, so the workers can return. Look-up threads are detached
  // and not waited for.
  for (Worker& worker : workers_) worker.thread.join();
}

void Client::BeginConnect(const std::string& host, int port) {
  Close();
  // Joins only threads that report done, so a new connection doesn't wait for an old worker; the
  // others are tried again next time.
  std::erase_if(workers_, [](Worker& worker) {
    if (!*worker.done) return false;
    worker.thread.join();
    return true;
  });
  link_ = std::make_shared<Link>(*this, ++number_);
  const auto done = std::make_shared<std::atomic<bool>>(false);
  workers_.push_back({std::thread([link = link_, done, host, port]() mutable {
                        engine::Guard([] { return std::string("connection"); }, [&] { link->Work(host, port); });
                        link.reset();
                        *done = true;
                      }),
                      done});
}

bool Client::Connected() const { return link_ && link_->Up(); }

namespace {

// Of a message marked Secret only the first field is logged. There must be at least one field,
// since at(0) throws on an empty list.
std::string ForLog(const std::vector<std::string>& fields) {
  if (SocketMessage::Traits(fields.at(0)) & SocketMessage::Secret) return fields[0];
  return fmt::format("{}", fmt::join(fields, "\r"));
}

}  // namespace

void Client::Queue(const std::vector<std::string>& fields) {
  LogUtil_zelb::LogSocket("send:" + ForLog(fields));
  if (Connected()) link_->Queue(fmt::format("{}\r\n", fmt::join(fields, "\r")));
}

void Client::Send(const std::vector<std::string>& fields) {
  Queue(fields);
  Flush();
}

void Client::Flush() {
  const std::error_code error = Connected() ? link_->Flush() : std::error_code();
  if (!error) return;
  LogUtil_zelb::LogSocket("connect fail:" + error.message());
  // Close empties link_, so this copy keeps the Link alive to tell the error. The handler then
  // finds the Client closed already.
  const std::shared_ptr<Link> failed = link_;
  Close();
  failed->Tell("error\r" + error.message() + "\rsend");
}

void Client::Close() {
  if (link_) link_->Close();
  link_ = nullptr;
}

}  // namespace TestStub::Common
