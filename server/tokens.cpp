/*
 * Hands out short-lived random tokens and finds the device that one belongs to. A new token ends
 * the device's former one; looking one up doesn't use it up.
 */
#include "server/tokens.h"

#include <algorithm>

#include "server/chance.h"

namespace server {
namespace {

constexpr std::chrono::minutes kLifetime{10};
constexpr std::size_t kMost = 10000;

}  // namespace

std::string Tokens::Issue(const std::string& device) {
  const auto now = std::chrono::steady_clock::now();
  const std::lock_guard lock(mutex_);
  std::erase_if(entries_, [&](const Entry& entry) { return entry.until < now || entry.device == device; });
  // New entries go to the end and all live equally long, so the first is the oldest.
  if (entries_.size() >= kMost) entries_.erase(entries_.begin());
  return entries_.emplace_back(Entry{RandomHex(16), device, now + kLifetime}).token;
}

std::optional<std::string> Tokens::Device(const std::string& token) {
  const std::lock_guard lock(mutex_);
  const auto found = std::ranges::find(entries_, token, &Entry::token);
  if (found == entries_.end() || found->until < std::chrono::steady_clock::now()) return std::nullopt;
  return found->device;
}

}  // namespace server
