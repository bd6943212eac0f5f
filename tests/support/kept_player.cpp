/*
 * Reads and writes the state column of the players table as JSON. Each call opens the database
 * anew and closes it at its end.
 */
#include "tests/support/kept_player.h"

#include <SQLiteCpp/Database.h>
#include <SQLiteCpp/Statement.h>

namespace support {
namespace {

// Without the flag to create, a missing file throws instead of becoming an empty database.
SQLite::Database Accounts(const std::string& folder) { return {folder + "/accounts.db", SQLite::OPEN_READWRITE}; }

}  // namespace

engine::Json KeptPlayer(const std::string& folder) {
  return engine::Json::parse(Accounts(folder).execAndGet("SELECT state FROM players").getString());
}

void KeepPlayer(const std::string& folder, const engine::Json& player) {
  SQLite::Database accounts = Accounts(folder);
  // Without a WHERE it changes every row.
  SQLite::Statement row(accounts, "UPDATE players SET state = ?");
  row.bind(1, player.dump());
  row.exec();
}

}  // namespace support
