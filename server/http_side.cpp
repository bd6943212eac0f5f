#include "server/http_side.h"

#include <fmt/format.h>
#include <httplib.h>
#include <spdlog/spdlog.h>

#include <algorithm>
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

}  // namespace

class HttpSide::Impl {
 public:
  Impl(const std::string& address, int port, const std::filesystem::path& updates, int game_port, Tokens& tokens) {
    // The library's default would let a second server share the port.
    http_.set_socket_options([](socket_t socket) {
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
    http_.set_keep_alive_timeout(1);  // seconds that an idle connection may hold up the stop
    port_ = port == 0 ? http_.bind_to_any_port(address) : http_.bind_to_port(address, port) ? port : -1;
    if (port_ < 0) throw std::runtime_error(fmt::format("can't serve HTTP on {}:{}", address, port));
    thread_ = std::thread([this] { http_.listen_after_bind(); });
    // Stopping it before it runs would have no effect.
    while (!http_.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    spdlog::info("server: HTTP on {}:{}", address, port_);
  }

  ~Impl() {
    http_.stop();
    thread_.join();
  }

  int port() const { return port_; }

 private:
  httplib::Server http_;
  int port_ = -1;
  std::thread thread_;
};

HttpSide::HttpSide(const std::string& address, int port, const std::filesystem::path& updates, int game_port,
                   Tokens& tokens)
    : impl_(std::make_unique<Impl>(address, port, updates, game_port, tokens)) {}
HttpSide::~HttpSide() = default;
int HttpSide::port() const { return impl_->port(); }

}  // namespace server
