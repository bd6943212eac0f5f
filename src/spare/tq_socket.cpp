/*
 * Holds one blocking TCP connection and a thread that reads from it. The caller's side connects,
 * sends and collects with TakePackages, while the thread appends what arrives; only the package
 * list is shared between them, under lock_. Closing shuts the socket down first, which ends the
 * thread's read, and then waits for the thread.
 */
#include "spare/tq_socket.h"

#include <sys/socket.h>

#include <array>
#include <asio.hpp>

#include "engine/log.h"
#include "frame/tables/extension_string.h"
#include "spare/spare_setting.h"

using asio::ip::tcp;
using engine::LogInfo;

class TqSocket::Link {
 public:
  void Connect(const std::string& host, int port) {
    socket_.connect({asio::ip::make_address_v4(host), static_cast<uint16_t>(port)});
    // Set after connecting, so the five seconds bound sending only.
    const timeval patience{5, 0};
    setsockopt(socket_.native_handle(), SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
  }
  // The system's own call keeps to the time-out.
  bool Send(std::string_view bytes) {
    while (!bytes.empty()) {
      // The system may take only part of the bytes, hence the loop. MSG_NOSIGNAL turns a
      // connection broken by the other side into an error instead of a SIGPIPE that would end the
      // process.
      const ssize_t sent = ::send(socket_.native_handle(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent <= 0) return false;
      bytes.remove_prefix(static_cast<size_t>(sent));
    }
    return true;
  }
  size_t Read(std::array<char, 4096>& buffer) {
    std::error_code error;
    // Gives 0 at the end of the stream or on an error, and that ends the loop in ReceiveSorket.
    return socket_.read_some(asio::buffer(buffer), error);
  }
  void Close() {
    std::error_code ignored;
    socket_.shutdown(tcp::socket::shutdown_both, ignored);
  }

 private:
  asio::io_context io_;
  tcp::socket socket_{io_};
};

TqSocket& TqSocket::GetInstance() {
  static TqSocket instance;
  return instance;
}

TqSocket::TqSocket() = default;
TqSocket::~TqSocket() { Closed(); }

bool TqSocket::Connect() { return Connect(SpareSetting("TqSocket.host"), ToInt(SpareSetting("TqSocket.port"))); }

bool TqSocket::Connect(const std::string& host, int port) {
  // The old thread must be joined before receiver_ is assigned again, as assigning to a joinable
  // std::thread terminates the program.
  Closed();
  const auto link = std::make_shared<Link>();
  try {
    link->Connect(host, port);
  } catch (const std::exception&) {
    LogInfo("fail");
    return false;
  }
  LogInfo("success");
  client_socket_ = link;
  // Drops what the former connection left behind, before the new thread can add anything.
  TakePackages();
  receiver_ = std::thread([this, link] { ReceiveSorket(link); });
  return true;
}

// The service reads these separators as they stand here, backslashes and all.
void TqSocket::SendLogin() {
  LogInfo("connectSuccess");
  Send("7000\\r" + SpareSetting("TqSocket.account") + "\\r\\n");
}

void TqSocket::SendMessage(const std::string& text) {
  LogInfo("send msg:{}", text);
  LogInfo("{}", Send(text) ? "SendMessage success." : "Failed to SendMessage server.");
}

bool TqSocket::Send(std::string_view bytes) {
  if (!client_socket_) {
    LogInfo("disconnected");
    return false;
  }
  if (client_socket_->Send(bytes)) return true;
  Closed();
  return false;
}

void TqSocket::ReceiveSorket(const std::shared_ptr<Link>& link) {
  std::array<char, 4096> buffer{};
  while (const size_t count = link->Read(buffer)) SplitPackage({buffer.data(), count});
}

void TqSocket::SplitPackage(std::string_view bytes) {
  std::lock_guard hold(lock_);
  // One read makes one package of up to 4096 bytes; TCP itself keeps no bounds between messages.
  package_.emplace_back().msg = bytes;
}

std::vector<TqPackage::WorldPackage> TqSocket::TakePackages() {
  std::lock_guard hold(lock_);
  return std::exchange(package_, {});
}

void TqSocket::Closed() {
  if (!client_socket_) return;
  LogInfo("Closed");
  client_socket_->Close();
  client_socket_ = nullptr;
  // Joining works only from another thread than the receiver, which therefore must not call Closed
  // itself.
  receiver_.join();
}
