#include "server/tokens.h"

#include "server/accounts.h"

namespace server {
namespace {

constexpr std::chrono::minutes kLifetime{10};
constexpr std::size_t kMost = 10000;

}  // namespace

std::string Tokens::Issue(const std::string& device) {
  const auto now = std::chrono::steady_clock::now();
  const std::lock_guard lock(mutex_);
  std::erase_if(entries_, [&](const auto& entry) { return entry.second.until < now || entry.second.device == device; });
  if (entries_.size() >= kMost) return {};
  const std::string token = RandomHex(16);
  entries_.emplace(token, Entry{device, now + kLifetime});
  return token;
}

std::optional<std::string> Tokens::Device(const std::string& token) {
  const std::lock_guard lock(mutex_);
  const auto found = entries_.find(token);
  if (found == entries_.end() || found->second.until < std::chrono::steady_clock::now()) return std::nullopt;
  return found->second.device;
}

}  // namespace server
