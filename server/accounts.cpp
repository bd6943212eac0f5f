/*
 * Holds all players in memory, found by account or device, and writes to the file only those
 * marked as changed. Changed collects accounts until Save hands them over: on success the set is
 * emptied, on failure Undo fetches their last saved state and the set stays for the next try.
 * devices_ points into players_, so a player's device entry has to go before he does.
 */
#include "server/accounts.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <utility>

#include "server/accounts_file.h"
#include "server/chance.h"

namespace server {

constexpr std::size_t kMostForgotten = 100;

Accounts::Accounts(const std::filesystem::path& file) {
  if (file.empty()) return;
  file_ = std::make_unique<AccountsFile>(file);
  AccountsFile::Contents contents = file_->Load();
  shared_ = std::move(contents.shared);
  for (Player& player : contents.players) Keep(std::move(player));
}

Accounts::~Accounts() = default;

// The account is copied because the player is moved away in the same call. Map nodes don't move,
// so the pointer in devices_ stays good while others come and go.
Player& Accounts::Keep(Player player) {
  const std::string account = player.account;
  Player& kept = players_.insert_or_assign(account, std::move(player)).first->second;
  if (!kept.device.empty()) devices_[kept.device] = &kept;
  last_number_ = std::max(last_number_, kept.id);
  return kept;
}

Player* Accounts::Find(const std::string& account) {
  const auto found = players_.find(account);
  return found == players_.end() ? nullptr : &found->second;
}

Player* Accounts::FindDevice(const std::string& device) {
  const auto found = devices_.find(device);
  return found == devices_.end() ? nullptr : found->second;
}

Player* Accounts::Latest() {
  // Judges by the map each player is on now, and at throws if he has no entry for it.
  const auto latest = std::ranges::max_element(
      players_, {}, [](const auto& entry) { return entry.second.maps.at(entry.second.map_id).active_at; });
  return latest == players_.end() ? nullptr : &latest->second;
}

Player& Accounts::Add(Player player) {
  const auto before = std::ranges::find_if(forgotten_, [&](const Player& one) {
    return one.account == player.account || (!one.device.empty() && one.device == player.device);
  });
  if (before != forgotten_.end()) {
    Player& back = Keep(std::move(*before));
    forgotten_.erase(before);
    Changed(back);
    return back;
  }
  if (player.account.empty()) player.account = RandomHex(16);
  player.guid = RandomHex(8);
  player.id = last_number_ + 1;
  player.name = fmt::format("Player{}", player.id);
  Player& added = Keep(std::move(player));
  Changed(added);
  return added;
}

// The player must be in players_, and a reference to him there ends here, so his account and
// device are used before he is taken out.
void Accounts::Forget(const Player& player) {
  Changed(player);
  devices_.erase(player.device);
  forgotten_.push_back(std::move(players_.extract(player.account).mapped()));
  if (forgotten_.size() > kMostForgotten) forgotten_.pop_front();
}

ClockState Accounts::Clock() const {
  const ClockState kept{.time = shared_.value("clock", 0.0), .ahead = shared_.value("clock_ahead", 0.0)};
  // One time out of range discards both.
  return std::max(kept.time, kept.ahead) < kLatestTime ? kept : ClockState{};
}

bool Accounts::Save(ClockState clock) {
  // A new clock alone isn't written; it waits for the next changed player.
  if (changed_.empty() && !failing_) return true;
  shared_["clock"] = clock.time;
  shared_["clock_ahead"] = clock.ahead;
  try {
    if (file_) file_->Save(changed_, players_, shared_);
  } catch (const std::exception& error) {
    if (!failing_) spdlog::error("server: accounts not saved, nothing is paid until they are: {}", error.what());
    failing_ = true;
    Undo();
    return false;
  }
  if (failing_) spdlog::info("server: accounts saved again");
  failing_ = false;
  changed_.clear();
  return true;
}

// Players are assigned in place, so pointers to them stay valid; those forgotten meanwhile are not
// brought back.
void Accounts::Undo() try {
  AccountsFile::Contents saved = file_->Saved(changed_);
  for (Player& player : saved.players)
    if (Player* changed = Find(player.account)) *changed = std::move(player);
  shared_ = std::move(saved.shared);
} catch (const std::exception&) {  // a disk that can't be read, either: the rest stays, and is saved when it can be
}

}  // namespace server
