#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "server/clock.h"
#include "server/player.h"

namespace server {

class AccountsFile;

// Every player, kept between runs in a file. Without one they last as long as the object.
class Accounts {
 public:
  explicit Accounts(const std::filesystem::path& file);  // throws std::runtime_error when the file can't be used
  ~Accounts();

  Player* Find(const std::string& account);
  Player* FindDevice(const std::string& device);
  Player* Latest();  // who played last; null when there is nobody
  const std::map<std::string, Player>& All() const { return players_; }
  // Gives it its number, and a secret if it has none. Who was forgotten lately is the same again instead.
  Player& Add(Player player);
  void Forget(const Player& player);

  void Changed(const Player& player) { changed_.insert(player.account); }
  Json& Shared() { return shared_; }  // what belongs to all players, saved with the next one
  // Writes what changed. After it returns true a crash loses nothing; after false everything is as it was last saved,
  // and the next call tries again.
  bool Save(ClockState clock);
  bool Failing() const { return failing_; }
  ClockState Clock() const;

 private:
  Player& Keep(Player player);
  void Undo();

  std::unique_ptr<AccountsFile> file_;
  std::map<std::string, Player> players_;  // by account
  std::map<std::string, Player*> devices_;
  std::deque<Player> forgotten_;  // the latest ones, never saved: the line of a new player can break at once
  int last_number_ = 1000;
  std::set<std::string> changed_;  // accounts, of those who are forgotten, too
  Json shared_ = Json::object();
  bool failing_ = false;
};

}  // namespace server
