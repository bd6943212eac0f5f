/*
 * Moves bytes between a socket and the line handler. Read and TakeLines take turns, so nothing
 * more is read while whole lines wait; Send and Write keep one write under way at a time. Each
 * pending handler holds a shared_ptr to the session, which must therefore be owned by one before
 * Start.
 */
#include "server/session.h"

#include <spdlog/spdlog.h>

namespace server {
namespace {

using asio::ip::tcp;

constexpr std::size_t kLongestLine = 16 * 1024;
constexpr std::size_t kMostUnsent = 1024 * 1024;
constexpr std::chrono::microseconds kTurn{200};  // then the others are heard

std::string Name(const tcp::socket& socket) {
  std::error_code error;
  const auto end = socket.remote_endpoint(error);
  return error ? "?" : end.address().to_string();
}

}  // namespace

Session::Session(tcp::socket socket, Events events)
    : socket_(std::move(socket)), events_(std::move(events)), peer_(Name(socket_)) {}

void Session::Start() {
  std::error_code ignored;
  socket_.set_option(tcp::no_delay(true), ignored);
  socket_.set_option(asio::socket_base::keep_alive(true), ignored);
  Read();
}

void Session::Read() {
  socket_.async_read_some(asio::buffer(chunk_), [self = shared_from_this()](std::error_code error, std::size_t size) {
    if (error) return self->Close();
    self->received_.append(self->chunk_.data(), size);
    self->TakeLines();
  });
}

void Session::TakeLines() {
  const auto late = std::chrono::steady_clock::now() + kTurn;
  std::size_t start = 0, end = 0;
  // heard_ serves as the clock and is older than late at first, so each turn takes at least one
  // line if there is one. The handler may close the session, hence closed_ in each round.
  while (!closed_ && heard_ < late && (end = received_.find("\r\n", start)) != received_.npos) {
    events_.line(*this, std::string_view(received_).substr(start, end - start));
    heard_ = std::chrono::steady_clock::now();
    start = end + 2;
  }
  received_.erase(0, start);
  if (closed_) return;
  // The turn ran out with a line still waiting: the rest is queued behind the other sessions'
  // work.
  if (end != received_.npos)
    return asio::post(socket_.get_executor(), [self = shared_from_this()] { self->TakeLines(); });
  if (received_.size() <= kLongestLine) return Read();
  spdlog::warn("server: {} dropped, its line has no end", peer_);
  Close();
}

void Session::Send(std::string_view text) {
  if (closed_) return;
  waiting_ += text;
  if (waiting_.size() > kMostUnsent) {
    spdlog::warn("server: {} dropped, it reads nothing", peer_);
    return Close();
  }
  // With a write under way the text stays in waiting_, as writing_ must not change until asio is
  // done; the handler then calls Write again.
  if (writing_.empty()) Write();
}

void Session::Write() {
  writing_.swap(waiting_);
  if (writing_.empty()) return;
  asio::async_write(socket_, asio::buffer(writing_), [self = shared_from_this()](std::error_code error, std::size_t) {
    self->writing_.clear();
    if (error) return self->Close();
    if (!self->closed_) self->Write();
  });
}

void Session::Close(std::string_view last) {
  if (closed_) return;
  closed_ = true;
  std::error_code ignored;
  // Only when no write is under way, or these bytes could land in the middle of another text.
  if (writing_.empty() && !last.empty())
    ::send(socket_.native_handle(), last.data(), last.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
  socket_.shutdown(asio::socket_base::shutdown_both, ignored);
  socket_.close(ignored);
  events_.closed(*this);
}

}  // namespace server
