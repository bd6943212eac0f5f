#pragma once

#include <SQLiteCpp/Database.h>

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "server/player.h"

namespace server {

inline constexpr int kDatabaseVersion = 2;  // raised with whatever an older program would drop

// What a file of accounts holds, as far as it can be read.
struct StoredAccounts {
  std::map<int, std::string> players{};  // by number, each as JSON
  Json shared = Json::object();          // what belongs to nobody alone
  std::int64_t save = -1;                // the number of the last one; -1 when that can't be read
  int version = 0;
  bool whole = false;  // of this version, and nothing in it was damaged

  // Everybody in his newest state, be it here or in the copy. What is damaged or older here makes this not whole, and
  // then those who are only in the copy count, too.
  std::vector<Player> Newest(StoredAccounts& copy);
};

// Creates the file if need be. Throws std::system_error when it can't be written.
SQLite::Database OpenForOwner(const std::filesystem::path& file);

// Throws std::runtime_error when the file can't be read now, which says nothing about what it holds.
StoredAccounts ReadDatabase(const std::filesystem::path& file);

// A file of JSON, from before the database. The changes that stand beside it and its last good copy are read, too.
StoredAccounts ReadOldFile(const std::filesystem::path& file);

}  // namespace server
