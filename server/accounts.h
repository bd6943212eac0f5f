#pragma once

#include <chrono>
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "server/clock.h"
#include "server/stored_accounts.h"

namespace server {

// Every player, kept between runs in a database that only its owner can read. Without a file they last as long as the
// object.
class Accounts {
 public:
  // Throws std::runtime_error when the file can't be used at all. What is damaged in it is replaced by what the last
  // good copy holds, and the file is set aside. A new one takes over what stands beside it as .json.
  explicit Accounts(std::filesystem::path file);
  ~Accounts();

  Player* Find(const std::string& account);
  Player* FindDevice(const std::string& device);
  Player* Latest();  // who played last; null when there is nobody
  const std::map<std::string, Player>& All() const { return players_; }
  Player& Add(Player player);  // gives it its number, and a secret if it has none
  void Forget(const Player& player);

  void Changed(const Player& player) { changed_.insert(player.account); }
  Json& Shared() { return shared_; }  // what belongs to all players, saved with the next one
  // Writes what changed. After it returns true a crash loses nothing; after false everything is as it was last saved,
  // and the next call tries again.
  bool Save(ClockState clock);
  bool Failing() const { return failing_; }
  ClockState Clock() const;

 private:
  void Lock();
  [[noreturn]] void Used() const;
  void Load();
  void Open();
  void SetAside();
  void Renew(bool empty);
  void Take(StoredAccounts& stored);
  void Commit();
  void WriteChanges();
  void Write(const std::set<std::string>& accounts);
  void Begin();
  void Undo();
  void KeepCopy();
  void Copy();

  std::filesystem::path file_, copy_;
  int lock_ = -1;              // keeps other servers out
  SQLite::Database database_;  // always in a transaction
  std::map<std::string, Player> players_;
  std::set<std::string> changed_;
  Json shared_ = Json::object();
  std::chrono::steady_clock::time_point next_copy_{};
  bool failing_ = false;
};

}  // namespace server
