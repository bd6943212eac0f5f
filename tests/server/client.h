#pragma once

#include <asio.hpp>
#include <chrono>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "server/protocol.h"

// A player's end of the line: blocking, with one answer at a time.
class Client {
 public:
  using Fields = std::vector<std::string>;

  // A reader with a small window makes the server notice early that nobody reads.
  explicit Client(int port, bool small_window = false, const char* machine = "127.0.0.1") : socket_(io_) {
    socket_.open(asio::ip::tcp::v4());
    socket_.bind({asio::ip::make_address(machine), 0});
    if (small_window) socket_.set_option(asio::socket_base::receive_buffer_size(4096));
    socket_.connect({asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port)});
  }

  void SendRaw(const std::string& bytes) { asio::write(socket_, asio::buffer(bytes)); }

  void Send(const Fields& fields) {
    std::string line;
    for (const std::string& field : fields) line += (line.empty() ? "" : "\r") + field;
    SendRaw(line + "\r\n");
  }

  // The next answer's fields; throws when the server closes the line or is silent for five seconds.
  Fields Read() {
    std::size_t end;
    while ((end = received_.find("\r\r\n")) == received_.npos) {
      std::error_code error;
      const auto late = std::chrono::steady_clock::now() + std::chrono::seconds(5);
      while (socket_.available(error) == 0 && !AtEnd()) {
        if (std::chrono::steady_clock::now() > late) throw std::runtime_error("no answer");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
      char chunk[4096];
      const std::size_t size = socket_.read_some(asio::buffer(chunk));
      received_.append(chunk, size);
    }
    const std::string line = received_.substr(0, end);
    received_.erase(0, end + 3);
    Fields fields;
    for (std::string_view field : server::Split(line, '\r')) fields.emplace_back(field);
    return fields;
  }

  // Sends it and reads until its answer with this id comes.
  Fields Ask(const Fields& request, const std::string& answer) {
    Send(request);
    const std::string echo = std::to_string(std::stoi(request[0], nullptr, 16));
    const bool named = answer != "a000" && answer != "a002" && answer != "a003";
    for (;;)
      if (Fields fields = Read(); fields[0] == answer && (!named || fields.at(1) == echo)) return fields;
  }

  // Behind a heartbeat of its own, by which the server knows the request again.
  void SendOnce(int number, const Fields& request) {
    Send({"9998", std::to_string(number)});
    Send(request);
  }
  Fields AskOnce(int number, const Fields& request, const std::string& answer) {
    Send({"9998", std::to_string(number)});
    return Ask(request, answer);
  }

  // Passes over other answers.
  Fields Next(const std::string& answer) {
    for (;;)
      if (Fields fields = Read(); fields[0] == answer) return fields;
  }

  Fields LogIn(const std::string& account = " ") { return Ask({"7000", account}, "a002"); }
  double Cash() { return std::stod(Ask({"7999"}, "a020")[3]); }

  // Reads so many bytes of what has come, and throws them away.
  void Skip(std::size_t bytes) {
    std::string gone(bytes, '\0');
    ::recv(socket_.native_handle(), gone.data(), bytes, MSG_DONTWAIT);
  }

  // Whether the server has closed the line, waiting for it up to five seconds.
  bool Dropped() {
    for (int i = 0; i < 5000 && !AtEnd(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return AtEnd();
  }

 private:
  bool AtEnd() {
    char byte;
    const ssize_t size = ::recv(socket_.native_handle(), &byte, 1, MSG_PEEK | MSG_DONTWAIT);
    return size == 0 || (size < 0 && errno != EAGAIN && errno != EWOULDBLOCK);
  }

  asio::io_context io_;
  asio::ip::tcp::socket socket_;
  std::string received_;
};
