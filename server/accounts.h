#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "server/player.h"

namespace server {

// Every player, kept between runs in one file that only its owner can read. Without a file they last as long as the
// object.
class Accounts {
 public:
  // Throws std::runtime_error when the file can't be used at all; one that makes no sense is set aside.
  explicit Accounts(std::filesystem::path file);
  ~Accounts();
  Accounts(const Accounts&) = delete;

  Player* Find(const std::string& account);
  Player* FindDevice(const std::string& device);
  Player& Add(Player player);  // gives it its secret and its number

  void Changed(const Player& player);
  // Writes what changed. After it returns true a crash loses nothing.
  bool Save(double clock_ahead);
  double ClockAhead() const { return clock_ahead_; }

 private:
  void Load();

  std::filesystem::path file_;
  int lock_ = -1;
  std::map<std::string, Player> players_;
  std::map<std::string, std::string> texts_;  // each player as it stands in the file
  double clock_ahead_ = 0;
  bool changed_ = false;
  bool failed_ = false;
};

// From the system's secure source.
std::string RandomHex(std::size_t bytes);

}  // namespace server
