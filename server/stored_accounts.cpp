#include "server/stored_accounts.h"

#include <SQLiteCpp/Statement.h>
#include <fmt/format.h>
#include <sqlite3.h>

#include <fstream>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "server/file_handle.h"

namespace server {
namespace {

namespace fs = std::filesystem;

constexpr int kMostDamaged = 10'000;    // players in a row that can't be read
constexpr int kLongestRow = 100 << 20;  // bytes; a damaged length asks for more

// The disk or another program is in the way. Whatever else SQLite finds wrong stands in the file.
bool IsForNow(const SQLite::Exception& error) {
  switch (error.getErrorCode()) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
    case SQLITE_NOMEM:
    case SQLITE_IOERR:
    case SQLITE_FULL:
    case SQLITE_CANTOPEN:
    case SQLITE_PROTOCOL:
      return true;
    case SQLITE_READONLY:
      return error.getExtendedErrorCode() != SQLITE_READONLY;  // that one is said by the file's damaged head
    default:
      return false;
  }
}

// Runs it; false when it met damage.
template <typename Step>
bool Reads(const Step& step) try {
  step();
  return true;
} catch (const SQLite::Exception& error) {
  if (IsForNow(error)) throw;
  return false;
} catch (const std::exception&) {  // its text would quote the file, and with it secrets
  return false;
}

// A player without a number was written by an earlier version, or by hand: after all others in the file, whose copy has
// him as he was before.
constexpr std::int64_t kAfterAll = std::numeric_limits<std::int64_t>::max(), kBeforeAll = -1;

std::int64_t SaveOf(const Json& stored, std::int64_t unknown) {
  const auto save = stored.find("save");
  if (save == stored.end()) return unknown;
  if (!save->is_number_integer()) throw std::invalid_argument("no number of a save");
  return *save;
}

struct Entry {
  Player player;
  std::int64_t save;  // that wrote it
};

std::optional<Entry> EntryIn(int number, const std::string& state, std::int64_t unknown) try {
  const Json json = Json::parse(state);
  Entry entry{PlayerFromJson(json), SaveOf(json, unknown)};
  if (entry.player.id != number) return std::nullopt;
  return entry;
} catch (const std::exception&) {
  return std::nullopt;
}

// Those from this number on, which moves along with them.
void ReadPlayers(SQLite::Database& database, std::int64_t& number, StoredAccounts& found) {
  SQLite::Statement row(database, "SELECT number, state FROM players WHERE number >= ? ORDER BY number");
  row.bind(1, number);
  while (row.executeStep()) {
    const std::int64_t next = row.getColumn(0);
    if (next < number) throw std::out_of_range("pages in a circle");
    number = next + 1;
    found.players.emplace(static_cast<int>(next), row.getColumn(1).getString());
  }
}

StoredAccounts Read(SQLite::Database& database) {
  StoredAccounts found;
  ::sqlite3_limit(database.getHandle(), SQLITE_LIMIT_LENGTH, kLongestRow);
  found.whole = Reads([&] {
    database.exec("BEGIN IMMEDIATE");  // nobody else writes to it
    found.version = database.execAndGet("PRAGMA user_version");
    Json shared = Json::parse(database.execAndGet("SELECT state FROM shared").getString());
    for (const char* time : {"clock", "clock_ahead"}) static_cast<void>(shared.value(time, 0.0));
    found.save = SaveOf(shared, 0);
    found.shared = std::move(shared);
  });
  if (!found.whole) database.tryExec("PRAGMA writable_schema = ON");  // else nothing is read of a file that was cut off
  std::int64_t number = 0;
  for (int damaged = 0; damaged < kMostDamaged; ++damaged) {
    const std::int64_t from = number;
    if (Reads([&] { ReadPlayers(database, number, found); })) break;
    found.whole = false;
    if (number > from) {
      damaged = 0;
    } else {
      ++number;  // what can't be read is passed over
    }
  }
  // Last, as it takes a disk that fails for damage: by then everybody is read.
  found.whole = found.whole && found.version <= kDatabaseVersion && Reads([&] {
                  if (database.execAndGet("PRAGMA integrity_check(1)").getString() != "ok")
                    throw std::runtime_error("damaged");
                });
  return found;
}

}  // namespace

std::vector<Player> StoredAccounts::Newest(StoredAccounts& copy) {
  if (save < copy.save) {
    shared = std::move(copy.shared);
    save = copy.save;
    whole = false;
  }
  std::vector<Player> newest;
  for (; !players.empty(); players.erase(players.begin())) {  // or many would need their room twice
    const auto& [number, state] = *players.begin();
    std::optional<Entry> entry = EntryIn(number, state, kAfterAll);
    const auto copied = copy.players.extract(number);
    if (!copied.empty() && copied.mapped() != state) {
      std::optional<Entry> other = EntryIn(number, copied.mapped(), kBeforeAll);
      if (other && (!entry || entry->save < other->save)) {
        entry = std::move(other);
        whole = false;
      }
    }
    if (entry) newest.push_back(std::move(entry->player));
    if (!entry) whole = false;
  }
  if (whole) return newest;
  for (const auto& [number, state] : copy.players)
    if (std::optional<Entry> entry = EntryIn(number, state, kBeforeAll)) newest.push_back(std::move(entry->player));
  return newest;
}

SQLite::Database OpenForOwner(const fs::path& file) {
  { const FileHandle created(file, O_RDWR | O_CREAT); }
  fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
  return {file, SQLite::OPEN_READWRITE};
}

StoredAccounts ReadDatabase(const fs::path& file) try {
  if (!fs::exists(file) || fs::is_empty(file)) return {};
  SQLite::Database database = OpenForOwner(file);
  return Read(database);
} catch (const SQLite::Exception& error) {
  std::error_code ignored;
  const bool full = fs::space(file, ignored).available == 0;  // SQLite only says that reading needs room
  throw std::runtime_error(fmt::format("can't read '{}': {}", file.string(), full ? "the disk is full" : error.what()));
}

// Each file has a player a line. The first line of the whole ones is their head; a line of the changes has its own.
StoredAccounts ReadOldFile(const fs::path& file) {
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
        if (!change && !json.contains("account")) continue;
        const Json& player = change ? json["player"] : json;
        found.players.insert_or_assign(PlayerFromJson(player).id, player.dump());
      } catch (const std::exception&) {  // damaged, or cut off by a crash
      }
  }
  return found;
}

}  // namespace server
