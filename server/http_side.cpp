#include "server/http_side.h"

#include <fmt/format.h>
#include <httplib.h>
#include <poll.h>
#include <spdlog/spdlog.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "server/protocol.h"

namespace server {
namespace {

// The client's addresses of the platform folder, and the folder's files without it.
constexpr const char* kUpdatePaths[] = {"/Quenby_CN/Android", "/Android", "/"};

bool IsDeviceId(const std::string& text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

// The client's own name for this machine.
std::string HostOf(const httplib::Request& request, const std::string& otherwise) {
  const std::string host = request.get_header_value("Host");
  const std::string name = host.substr(0, host.find(':'));
  const bool plain = !name.empty() && std::all_of(name.begin(), name.end(), [](unsigned char c) {
    return std::isalnum(c) || c == '.' || c == '-';
  });
  return plain ? name : otherwise;
}

constexpr std::size_t kLongestRequest = 16 * 1024;
constexpr std::chrono::seconds kTimeToAsk{2};
constexpr int kThreads = 32, kMostWaiting = 32;
constexpr int kMostConnecting = 128;
constexpr timeval kPatience{5, 0};  // for a peer that reads nothing

// One connection with one request. What the library reads of it ends where no honest request goes on.
class ShortStream : public httplib::Stream {
 public:
  explicit ShortStream(socket_t socket) : socket_(socket) {
    ::setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &kPatience, sizeof kPatience);
  }

  bool is_readable() const override {
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end_ - std::chrono::steady_clock::now());
    pollfd wait{socket_, POLLIN, 0};
    return left_ > 0 && left.count() > 0 && ::poll(&wait, 1, static_cast<int>(left.count())) > 0;
  }
  bool is_writable() const override { return true; }
  ssize_t read(char* to, std::size_t size) override {
    if (!is_readable()) return -1;
    const ssize_t count = ::recv(socket_, to, std::min(size, left_), 0);
    if (count > 0) left_ -= static_cast<std::size_t>(count);
    return count;
  }
  ssize_t write(const char* from, std::size_t size) override { return ::send(socket_, from, size, MSG_NOSIGNAL); }
  void get_remote_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
  void get_local_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
  socket_t socket() const override { return socket_; }

 private:
  socket_t socket_;
  std::size_t left_ = kLongestRequest;
  std::chrono::steady_clock::time_point end_ = std::chrono::steady_clock::now() + kTimeToAsk;
};

// Set while a connection is handled only to be closed.
thread_local bool refusing = false;

// Connections that nobody has time for are closed at once: open ones would use up the program's file handles.
class ShortQueue : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> connection) override {
    if (waiting_ >= kMostWaiting) {
      refusing = true;
      connection();
      refusing = false;
      return;
    }
    ++waiting_;
    threads_.enqueue([this, connection = std::move(connection)] {
      --waiting_;
      connection();
    });
  }
  void shutdown() override { threads_.shutdown(); }

 private:
  std::atomic<int> waiting_ = 0;
  httplib::ThreadPool threads_{kThreads};
};

class ShortServer : public httplib::Server {
 public:
  ShortServer() {
    new_task_queue = [] { return new ShortQueue; };
  }

 private:
  bool process_and_close_socket(socket_t socket) override {
    if (refusing) return ::close(socket) == 0;
    ShortStream stream(socket);
    bool closed = false;
    // Several ranges would each be copied; the whole file is as good an answer.
    const bool done = process_request(stream, true, closed, [](httplib::Request& request) {
      if (request.ranges.size() > 1) request.ranges.clear();
    });
    ::shutdown(socket, SHUT_RDWR);
    ::close(socket);
    return done;
  }
};

}  // namespace

class HttpSide::Impl {
 public:
  Impl(const std::string& address, int port, const std::filesystem::path& updates,
       const std::filesystem::path& accounts, int game_port, Tokens& tokens) {
    if (!accounts.empty())
      http_.set_pre_routing_handler(
          [hidden = "/" + accounts.filename().string()](const httplib::Request& request, httplib::Response& response) {
            if (request.path.find(hidden) == std::string::npos) return httplib::Server::HandlerResponse::Unhandled;
            response.status = 404;
            return httplib::Server::HandlerResponse::Handled;
          });
    // The library's default would let a second server share the port.
    http_.set_socket_options([this](socket_t socket) {
      socket_ = socket;
      const int yes = 1;
      ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http_.Get("/login", [=, &tokens](const httplib::Request& request, httplib::Response& response) {
      const std::string device = request.get_param_value("id_cellphone");
      const std::string token = IsDeviceId(device) ? tokens.Issue(device) : "";
      if (token.empty()) return response.set_content("0", "text/plain");
      const std::string url = fmt::format("{}:{}", HostOf(request, address), game_port);
      response.set_content(Json{{"result", {{"data", {{"url", url}, {"token", token}}}}}}.dump(), "application/json");
    });
    if (!updates.empty())
      for (const char* path : kUpdatePaths)
        if (!http_.set_mount_point(path, updates.string())) {
          spdlog::warn("server: no update folder '{}'", updates.string());
          break;
        }

    http_.set_tcp_nodelay(true);
    port_ = port == 0 ? http_.bind_to_any_port(address) : http_.bind_to_port(address, port) ? port : -1;
    if (port_ < 0) throw std::runtime_error(fmt::format("can't serve HTTP on {}:{}", address, port));
    thread_ = std::thread([this] { http_.listen_after_bind(); });
    // Stopping it before it runs would have no effect.
    while (!http_.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ::listen(socket_, kMostConnecting);  // the library's five make others wait for seconds
    spdlog::info("server: HTTP on {}:{}", address, port_);
  }

  ~Impl() {
    http_.stop();
    thread_.join();
  }

  int port() const { return port_; }

 private:
  ShortServer http_;
  socket_t socket_ = -1;
  int port_ = -1;
  std::thread thread_;
};

HttpSide::HttpSide(const std::string& address, int port, const std::filesystem::path& updates,
                   const std::filesystem::path& accounts, int game_port, Tokens& tokens)
    : impl_(std::make_unique<Impl>(address, port, updates, accounts, game_port, tokens)) {}
HttpSide::~HttpSide() = default;
int HttpSide::port() const { return impl_->port(); }

}  // namespace server
