#pragma once

#include <chrono>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace server {

// Tokens of the login address: each stands for a device for a few minutes, or until thousands of others have got
// theirs. Called from any thread.
class Tokens {
 public:
  std::string Issue(const std::string& device);
  std::optional<std::string> Device(const std::string& token);

 private:
  struct Entry {
    std::string token, device;
    std::chrono::steady_clock::time_point until;
  };
  std::mutex mutex_;
  std::vector<Entry> entries_;  // the oldest first
};

}  // namespace server
