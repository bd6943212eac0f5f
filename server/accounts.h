#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "server/clock.h"

namespace server {

// Every player, kept between runs in one file that only its owner can read. Once it has grown large, it is written anew
// only now and then, and what has changed since stands beside it. Without a file they last as long as the object.
class Accounts {
 public:
  static inline std::size_t LargeFile = 1 << 20;  // bytes

  // Throws std::runtime_error when the file can't be used at all. What is damaged in it is replaced by what the last
  // good file holds, and a copy is set aside.
  explicit Accounts(std::filesystem::path file);
  ~Accounts();
  Accounts(const Accounts&) = delete;

  Player* Find(const std::string& account);
  Player* FindDevice(const std::string& device);
  Player* FindNumber(int id);
  Player* Latest();  // who played last; null when there is nobody
  const std::map<std::string, Player>& All() const { return players_; }
  Player& Add(Player player);  // gives it its secret and its number

  void Changed(const Player& player);
  // Writes what changed. After it returns true a crash loses nothing; after false the players are as they were when
  // they were last saved, and the next call tries again.
  bool Save(ClockState clock);
  bool Failing() const { return failing_; }
  ClockState Clock() const { return clock_; }

 private:
  void Load();
  void Repair();
  bool Read(const std::filesystem::path& file);
  void ReadChanges();
  void Take(const Json& entry);
  void SetAside();
  using Entries = std::map<std::string, std::string>;  // players as they stand in the file, by account
  std::string Head() const;
  void Write(const Entries& fresh);
  void WriteChanges(const Entries& fresh);
  void Undo();

  std::filesystem::path file_, last_good_, changes_;
  int lock_ = -1;
  std::map<std::string, Player> players_;
  Entries saved_;
  std::set<std::string> changed_;
  std::chrono::steady_clock::time_point kept_at_{};   // when the last good file was renewed
  std::chrono::steady_clock::time_point whole_at_{};  // when the file was
  std::size_t size_ = 0, size_of_changes_ = 0;        // bytes of this run
  std::int64_t saves_ = 0;                            // tells changes that are in the file from those after it
  ClockState clock_;
  bool failing_ = false;
};

// From the system's secure source.
std::string RandomHex(std::size_t bytes);

}  // namespace server
