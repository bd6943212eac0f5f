#include "server/http_side.h"

#include <fmt/format.h>
#include <httplib.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <spdlog/spdlog.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <stdexcept>
#include <system_error>
#include <thread>
#include <utility>
#include <vector>

#include "server/protocol.h"

namespace server {
namespace {

// The client's addresses of the platform folder, and the folder's files without it.
constexpr const char* kUpdatePaths[] = {"/Quenby_CN/Android", "/Android", "/"};

constexpr const char* kLogin = "/login";

// Where the game sends a player who needs a new version of the program.
constexpr const char* kProgramPath = "/Quenby_CN/?";
constexpr const char* kProgramPage = R"(<!doctype html><meta charset="utf-8"><title>Resort</title>
<p>游戏有新版本了。请到您获取本游戏的地方更新，您的度假村会保留。
<p>A new version of the game is out. Get it where you got this one: your resort stays as you left it.
)";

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
constexpr int kMostAtOnce = 512, kMostOfAMachine = 128;  // a game loads five files at a time
constexpr int kMostConnecting = 128;
constexpr std::chrono::milliseconds kPause{200};  // after a connection that the system refused
constexpr std::chrono::seconds kTimeToRead{5};    // an answer, and for its length:
constexpr std::size_t kLeastSpeed = 32 * 1024;    // bytes a second
constexpr int kMostOnTheWay = 64 * 1024;          // bytes that the system takes before they are read

// One connection with one request. What the library reads of it ends where no honest request goes on.
class ShortStream : public httplib::Stream {
 public:
  ShortStream(socket_t socket, std::unique_lock<std::mutex>& reading) : socket_(socket), reading_(reading) {
    ::setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &kMostOnTheWay, sizeof kMostOnTheWay);
  }

  bool is_readable() const override { return left_ > 0 && Ready(POLLIN, begin_ + kTimeToAsk); }
  bool is_writable() const override { return true; }
  ssize_t read(char* to, std::size_t size) override {
    if (!is_readable()) return -1;
    const ssize_t count = ::recv(socket_, to, std::min(size, left_), 0);
    if (count > 0) left_ -= static_cast<std::size_t>(count);
    return count;
  }
  ssize_t write(const char* from, std::size_t size) override {
    if (reading_) reading_.unlock();
    for (std::size_t sent = 0; sent < size;) {
      if (!Ready(POLLOUT, begin_ + kTimeToRead + std::chrono::seconds(written_ / kLeastSpeed))) return -1;
      const ssize_t count = ::send(socket_, from + sent, size - sent, MSG_NOSIGNAL | MSG_DONTWAIT);
      if (count < 0) return -1;
      sent += static_cast<std::size_t>(count);
      written_ += static_cast<std::size_t>(count);
    }
    return static_cast<ssize_t>(size);
  }
  void get_remote_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
  void get_local_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
  socket_t socket() const override { return socket_; }

 private:
  bool Ready(short event, std::chrono::steady_clock::time_point end) const {
    const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
    pollfd wait{socket_, event, 0};
    return left.count() > 0 && ::poll(&wait, 1, static_cast<int>(left.count())) > 0;
  }

  socket_t socket_;
  std::unique_lock<std::mutex>& reading_;  // held until the answer begins
  std::size_t left_ = kLongestRequest, written_ = 0;
  std::chrono::steady_clock::time_point begin_ = std::chrono::steady_clock::now();
};

std::string MachineOf(socket_t socket) {
  sockaddr_storage address{};
  socklen_t size = sizeof address;
  char host[64] = "";
  ::getpeername(socket, reinterpret_cast<sockaddr*>(&address), &size);
  ::getnameinfo(reinterpret_cast<sockaddr*>(&address), size, host, sizeof host, nullptr, 0, NI_NUMERICHOST);
  return host;
}

// Many load the same file at a time, each at his own speed: they share one copy.
class SharedFiles {
 public:
  void Share(const httplib::Request& request, httplib::Response& response) {
    if (response.body.empty() || !request.ranges.empty()) return;  // the library cuts only what is its own
    const std::shared_ptr<const std::string> text = Held(std::exchange(response.body, {}));
    const std::string type = response.get_header_value("Content-Type");
    response.headers.erase("Content-Type");
    response.set_content_provider(text->size(), type.empty() ? "application/octet-stream" : type,
                                  [text](std::size_t from, std::size_t size, httplib::DataSink& to) {
                                    return to.write(text->data() + from, size);
                                  });
  }

 private:
  std::shared_ptr<const std::string> Held(std::string text) {
    const std::lock_guard lock(mutex_);
    std::erase_if(held_, [](const auto& file) { return file.expired(); });
    for (const auto& file : held_)
      if (const auto same = file.lock(); same && *same == text) return same;
    const auto added = std::make_shared<const std::string>(std::move(text));
    held_.push_back(added);
    return added;
  }

  std::mutex mutex_;
  std::vector<std::weak_ptr<const std::string>> held_;
};

// The library's own loop ends for good when the system, short of memory or file handles, refuses it one connection.
class ShortServer : public httplib::Server {
 public:
  ShortServer() {
    set_file_request_handler(
        [this](const httplib::Request& request, httplib::Response& response) { files_.Share(request, response); });
  }

  void Start() {
    ::listen(svr_sock_, kMostConnecting);  // the library's five make others wait for seconds
    accepting_ = std::thread([this] { Accept(); });
  }

  // Without waiting for anybody who reads or asks.
  void End() {
    {
      const std::lock_guard lock(mutex_);
      ended_ = true;
      ::shutdown(svr_sock_, SHUT_RDWR);
      for (const auto& [socket, machine] : open_) ::shutdown(socket, SHUT_RDWR);
    }
    accepting_.join();
    std::unique_lock lock(mutex_);
    idle_.wait(lock, [this] { return running_ == 0; });
    ::close(svr_sock_);
  }

 private:
  void Accept() {
    while (!Ended()) {
      const socket_t socket = ::accept4(svr_sock_, nullptr, nullptr, SOCK_CLOEXEC);
      if (socket >= 0)
        Serve(socket);
      else if (!Ended())
        std::this_thread::sleep_for(kPause);
    }
  }

  // In a thread of its own: most do nothing but wait for the other side.
  void Serve(socket_t socket) {
    const int yes = 1;
    ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    {
      const std::lock_guard lock(mutex_);
      ++running_;
    }
    const auto run = [this, socket] {
      Answer(socket);
      const std::lock_guard lock(mutex_);
      if (--running_ == 0) idle_.notify_all();
    };
    try {
      std::thread(run).detach();
    } catch (const std::system_error&) {  // the machine has no more: others wait
      run();
    }
  }

  bool Ended() {
    const std::lock_guard lock(mutex_);
    return ended_;
  }

  // Nobody may keep all others out.
  bool Enter(socket_t socket) {
    const std::string machine = MachineOf(socket);
    const std::lock_guard lock(mutex_);
    const auto its = std::ranges::count(open_, machine, [](const auto& one) { return one.second; });
    const bool room = !ended_ && open_.size() < kMostAtOnce && its < kMostOfAMachine;
    return room && open_.emplace(socket, machine).second;
  }

  void Answer(socket_t socket) {
    if (!Enter(socket)) {
      ::close(socket);
      return;
    }
    std::unique_lock reading(reading_, std::defer_lock);
    ShortStream stream(socket, reading);
    bool closed = false;
    process_request(stream, true, closed, [this, &reading](httplib::Request& request) {
      // Several ranges would each be copied; the whole file is as good an answer.
      if (request.ranges.size() > 1) request.ranges.clear();
      if (request.method == "GET" && request.path != kLogin) reading.lock();
      if (Ended()) request.path.clear();  // nobody gets the file any more that all the others would wait for
    });
    ::shutdown(socket, SHUT_RDWR);
    const std::lock_guard lock(mutex_);
    open_.erase(socket);
    ::close(socket);
  }

  SharedFiles files_;
  std::mutex reading_;  // a file at a time: whoever asks at once would have a copy of his own until it is shared
  std::mutex mutex_;
  std::map<socket_t, std::string> open_;  // and the other side's address
  std::condition_variable idle_;
  int running_ = 0;  // connections
  bool ended_ = false;
  std::thread accepting_;
};

}  // namespace

class HttpSide::Impl {
 public:
  Impl(const std::string& address, int port, const std::filesystem::path& updates,
       const std::filesystem::path& accounts, int game_port, Tokens& tokens) {
    if (!accounts.empty())
      http_.set_pre_routing_handler([hidden = "/" + accounts.stem().string() + "."](const httplib::Request& request,
                                                                                    httplib::Response& response) {
        if (request.path.find(hidden) == std::string::npos) return httplib::Server::HandlerResponse::Unhandled;
        response.status = 404;
        return httplib::Server::HandlerResponse::Handled;
      });
    // The library's default would let a second server share the port.
    http_.set_socket_options([](socket_t socket) {
      const int yes = 1;
      ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http_.Get(kLogin, [=, &tokens](const httplib::Request& request, httplib::Response& response) {
      const std::string device = request.get_param_value("id_cellphone");
      const std::string token = IsDeviceId(device) ? tokens.Issue(device) : "";
      if (token.empty()) return response.set_content("0", "text/plain");
      const std::string url = fmt::format("{}:{}", HostOf(request, address), game_port);
      response.set_content(Json{{"result", {{"data", {{"url", url}, {"token", token}}}}}}.dump(), "application/json");
    });
    http_.Get(kProgramPath, [](const httplib::Request& /*request*/, httplib::Response& response) {
      response.set_content(kProgramPage, "text/html");
    });
    if (!updates.empty())
      for (const char* path : kUpdatePaths)
        if (!http_.set_mount_point(path, updates.string())) {
          spdlog::warn("server: no update folder '{}'", updates.string());
          break;
        }

    port_ = port == 0 ? http_.bind_to_any_port(address) : http_.bind_to_port(address, port) ? port : -1;
    if (port_ < 0) throw std::runtime_error(fmt::format("can't serve HTTP on {}:{}", address, port));
    http_.Start();
    spdlog::info("server: HTTP on {}:{}", address, port_);
  }

  ~Impl() { http_.End(); }

  int port() const { return port_; }

 private:
  ShortServer http_;
  int port_ = -1;
};

HttpSide::HttpSide(const std::string& address, int port, const std::filesystem::path& updates,
                   const std::filesystem::path& accounts, int game_port, Tokens& tokens)
    : impl_(std::make_unique<Impl>(address, port, updates, accounts, game_port, tokens)) {}
HttpSide::~HttpSide() = default;
int HttpSide::port() const { return impl_->port(); }

}  // namespace server
