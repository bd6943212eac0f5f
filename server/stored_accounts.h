#pragma once

#include <SQLiteCpp/Database.h>

#include <filesystem>
#include <vector>

#include "server/player.h"

namespace server {

// What a file of accounts holds, as far as it can be read.
struct StoredAccounts {
  std::vector<Player> players;
  Json shared = Json::object();  // what belongs to nobody alone
  int version = 0;               // of the database
  bool whole = true;             // nothing in it was damaged
};

StoredAccounts ReadDatabase(SQLite::Database& database);
// A file of JSON, from before the database. The changes that stand beside it and its last good copy are read, too.
StoredAccounts ReadOldFile(const std::filesystem::path& file);

}  // namespace server
