#include "server/stored_accounts.h"

#include <SQLiteCpp/Statement.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <string>

namespace server {
namespace {

constexpr int kMostDamaged = 10'000;  // players in a row that can't be read

Player PlayerIn(SQLite::Statement& row) {
  Player player = PlayerFromJson(Json::parse(row.getColumn(2).getString()));
  if (player.id != row.getColumn(0).getInt() || player.account != row.getColumn(1).getString())
    throw std::invalid_argument("another player's state");
  return player;
}

}  // namespace

StoredAccounts ReadDatabase(SQLite::Database& database) {
  StoredAccounts found;
  try {
    found.version = database.execAndGet("PRAGMA user_version");
    found.whole = database.execAndGet("PRAGMA integrity_check(1)").getString() == "ok";
    found.shared = Json::parse(database.execAndGet("SELECT state FROM shared").getString());
  } catch (const std::exception&) {
    found.whole = false;
    database.tryExec("PRAGMA writable_schema = ON");  // else nothing is read of a file that was cut off
  }
  for (int number = 0, damaged = 0; damaged < kMostDamaged; ++damaged) try {
      SQLite::Statement row(database, "SELECT number, account, state FROM players WHERE number > ? ORDER BY number");
      row.bind(1, number++);  // what can't be read is passed over
      for (; row.executeStep(); damaged = 0) {
        const int next = row.getColumn(0);
        if (next < number) throw std::out_of_range("pages in a circle");
        number = next;
        found.players.push_back(PlayerIn(row));
      }
      break;
    } catch (const std::exception&) {  // its text would quote the file, and with it secrets
      found.whole = false;
    }
  return found;
}

// Each file has a player a line. The first line of the whole ones is their head; a line of the changes has its own.
StoredAccounts ReadOldFile(const std::filesystem::path& file) {
  StoredAccounts found;
  std::int64_t saves = 0;  // tells changes that are in the file from those after it
  for (const char* part : {".last", "", ".changes"}) {
    std::ifstream stream(file.string() + part);
    for (std::string line; std::getline(stream, line);) try {
        if (line.ends_with(',')) line.pop_back();
        if (line.ends_with('[')) line += "]}";
        const Json json = Json::parse(line);
        const bool change = json.contains("player");
        if (change && json.at("saves") <= saves) continue;
        if (json.contains("players")) saves = json.value("saves", saves);
        for (const char* key : {"clock", "clock_ahead"})
          if (json.contains(key)) found.shared[key] = json[key];
        if (change || json.contains("account")) found.players.push_back(PlayerFromJson(change ? json["player"] : json));
      } catch (const std::exception&) {  // damaged, or cut off by a crash
      }
  }
  std::ranges::reverse(found.players);  // of one who stands there twice the newest counts
  return found;
}

}  // namespace server
