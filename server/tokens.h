#pragma once

#include <chrono>
#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace server {

// Tokens of the login address: each stands for a device for a few minutes. Called from any thread.
class Tokens {
 public:
  std::string Issue(const std::string& device);
  std::optional<std::string> Device(const std::string& token);

 private:
  struct Entry {
    std::string device;
    std::chrono::steady_clock::time_point until;
  };
  std::mutex mutex_;
  std::map<std::string, Entry> entries_;
};

}  // namespace server
