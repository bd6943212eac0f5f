#include "server/accounts_file.h"

#include <SQLiteCpp/Backup.h>
#include <SQLiteCpp/Statement.h>
#include <SQLiteCpp/VariadicBind.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <sqlite3.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <ctime>
#include <stdexcept>
#include <utility>

namespace server {
namespace {

namespace fs = std::filesystem;

constexpr const char* kTables = R"(
  CREATE TABLE players (number INTEGER PRIMARY KEY, account TEXT UNIQUE, device TEXT, state TEXT);
  CREATE INDEX devices ON players (device);
  CREATE TABLE shared (id INTEGER PRIMARY KEY, state TEXT))";
constexpr const char* kBegin = "BEGIN IMMEDIATE";
constexpr const char* kSafe = "PRAGMA synchronous = FULL";
constexpr const char* kQuick = "PRAGMA synchronous = NORMAL";  // whole after a power cut, but some saves older
constexpr const char* kLongestLog = "PRAGMA journal_size_limit = 8000000";  // bytes, once others have read to the end
constexpr std::chrono::minutes kCopyAgain{10};                              // after it failed

SQLite::Database InMemory() { return {":memory:", SQLite::OPEN_READWRITE}; }

SQLite::Database Open(const fs::path& file, const char* synchronous) {
  SQLite::Database database = OpenForOwner(file);
  if (database.execAndGet("PRAGMA user_version").getInt() < kDatabaseVersion)
    database.tryExec(fmt::format("PRAGMA user_version = {}", kDatabaseVersion));  // a full disk can wait for it
  for (const char* step : {"PRAGMA journal_mode = WAL", kLongestLog, synchronous, kBegin}) database.exec(step);
  return database;
}

// Without what isn't committed.
void Copy(SQLite::Database& from, const fs::path& file) {
  from.tryExec("ROLLBACK");  // nothing is copied from within a transaction
  SQLite::Database copy = OpenForOwner(file);
  if (SQLite::Backup(copy, from).executeStep() != SQLITE_DONE) throw std::runtime_error("the copy isn't complete");
  if (copy.execAndGet("PRAGMA integrity_check(1)").getString() != "ok")
    throw std::runtime_error("what was copied is damaged");
  from.tryExec(kBegin);
}

// What was renamed there is so after a power cut, too.
void Sync(const fs::path& folder) { ::fsync(*FileHandle(folder, O_RDONLY | O_DIRECTORY)); }

std::string Text(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

// The .json is from before the database.
fs::path DatabaseOf(const fs::path& file) {
  const fs::path named = fs::path(file).replace_extension(".db");
  if (file.has_extension() && file != named && file.extension() != ".json")
    throw std::runtime_error(
        fmt::format("accounts are kept in a .db file: '{}', not '{}'", named.string(), file.string()));
  const fs::path database = fs::weakly_canonical(fs::absolute(named));
  if (fs::is_symlink(database))  // its disk may come back, with everybody on it
    throw std::runtime_error(fmt::format("'{}' is a link to a file that isn't there", database.string()));
  fs::create_directories(database.parent_path());
  return database;
}

}  // namespace

AccountsFile::AccountsFile(const fs::path& file)
    : file_(DatabaseOf(file)),
      copy_file_(file_.string() + ".last"),
      lock_(file_.string() + ".lock", O_RDWR | O_CREAT),
      database_(InMemory()) {
  std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is an error of the write, not the end of the program
  if (::flock(*lock_, LOCK_EX | LOCK_NB) == 0) return;
  if (errno == EWOULDBLOCK)
    throw std::runtime_error(
        fmt::format("a game or server that runs already uses the accounts in '{}'", file_.string()));
  throw std::system_error(errno, std::generic_category(), fmt::format("can't lock '{}.lock'", file_.string()));
}

AccountsFile::Contents AccountsFile::Load() try {
  StoredAccounts found = ReadDatabase(file_), copy = ReadDatabase(copy_file_);
  const bool readable = (found.whole && found.save >= copy.save) || (copy.whole && copy.save >= found.save);
  if (!readable && std::max(found.version, copy.version) > kDatabaseVersion)  // else only a damaged head says so
    throw std::runtime_error(fmt::format("'{}' belongs to a newer version of the game", file_.string()));
  if (!found.whole && found.players.empty() && copy.players.empty()) {
    found = ReadOldFile(fs::path(file_).replace_extension(".json"));
    copy = {};
  }
  Contents contents{.players = found.Newest(copy), .shared = found.shared};
  save_ = found.save;
  if (!found.whole) Renew(contents);
  database_ = Open(file_, kSafe);
  KeepCopy({});
  return contents;
} catch (const SQLite::Exception& error) {
  throw std::runtime_error(fmt::format("can't use '{}': {}", file_.string(), error.what()));
}

// The copy gets everybody first: whatever happens until the new file is there, the next start finds them.
void AccountsFile::Renew(const Contents& contents) {
  Rows rows{.players = {}, .shared = Text(contents.shared)};
  for (const Player& player : contents.players) rows.players.push_back(RowOf(player));
  database_.exec(kTables);
  Commit(database_, rows);
  Replace(copy_file_);
  SetAside();
  Replace(file_);
  if (!rows.players.empty())
    spdlog::info("server: {} players taken over into '{}'", rows.players.size(), file_.string());
}

void AccountsFile::SetAside() {
  if (!fs::exists(file_) || fs::is_empty(file_)) return;
  std::string aside = fmt::format("{}.broken-{}", file_.string(), std::time(nullptr));
  while (fs::exists(aside)) aside += '+';
  for (const char* part : {"", "-wal"})
    if (fs::exists(file_.string() + part)) fs::rename(file_.string() + part, aside + part);
  spdlog::error(
      "server: accounts damaged, or older than their copy: set aside as '{}' (to go back, first remove '{}' and "
      "'{}-wal')",
      aside, copy_file_.string(), file_.string());
}

// Puts everybody into a new file in place of this one, which stays until the new one is whole.
void AccountsFile::Replace(const fs::path& file) {
  const fs::path fresh = file.string() + ".new";
  fs::remove(fresh);
  try {
    Copy(database_, fresh);
    for (const char* log : {"-wal", "-shm", "-journal"}) fs::remove(file.string() + log);  // they belong to the old one
    fs::rename(fresh, file);
  } catch (...) {
    std::error_code ignored;
    fs::remove(fresh, ignored);  // a full disk has better uses for its room
    throw;
  }
  Sync(file.parent_path());
}

void AccountsFile::Save(const std::set<std::string>& accounts, const std::map<std::string, Player>& players,
                        Json shared) {
  ++save_;
  shared["save"] = save_;
  Rows rows{.players = {}, .shared = Text(shared)};
  for (const std::string& account : accounts) {
    const auto found = players.find(account);
    rows.players.push_back(found == players.end() ? Row{.account = account} : RowOf(found->second));
  }
  try {
    Commit(database_, rows);
  } catch (const std::exception&) {  // there may be room now
    Commit(database_, rows);
  }
  KeepCopy(rows);
}

AccountsFile::Row AccountsFile::RowOf(const Player& player) const {
  Json state = ToJson(player);
  state["save"] = save_;
  return {player.id, player.account, player.device, Text(state)};
}

void AccountsFile::Commit(SQLite::Database& database, const Rows& rows) try {
  if (::sqlite3_get_autocommit(database.getHandle()) != 0) database.exec(kBegin);
  const auto run = [&](const char* query, const auto&... values) {
    SQLite::Statement statement(database, query);
    SQLite::bind(statement, values...);
    statement.exec();
  };
  for (const Row& row : rows.players) {
    if (row.state.empty()) {
      run("DELETE FROM players WHERE account = ?", row.account);
    } else {
      run("INSERT OR REPLACE INTO players VALUES (?, ?, ?, ?)", row.number, row.account, row.device, row.state);
    }
  }
  run("INSERT OR REPLACE INTO shared VALUES (1, ?)", rows.shared);
  database.exec("COMMIT");
  database.tryExec(kBegin);
} catch (const std::exception&) {
  // The database takes over what its log holds, whose room is used again: on a full disk the log can't grow.
  for (const char* step : {"ROLLBACK", "PRAGMA wal_checkpoint(RESTART)", kBegin}) database.tryExec(step);
  throw;
}

void AccountsFile::KeepCopy(const Rows& rows) try {
  if (copy_) return Commit(*copy_, rows);
  const auto now = std::chrono::steady_clock::now();
  if (now < next_copy_) return;
  next_copy_ = now + kCopyAgain;
  Replace(copy_file_);
  copy_ = Open(copy_file_, kQuick);
} catch (const std::exception& error) {
  copy_.reset();
  spdlog::warn("server: can't keep a copy of the accounts: {}", error.what());
}

AccountsFile::Contents AccountsFile::Saved(const std::set<std::string>& accounts) {
  Contents saved{.players = {}, .shared = Json::parse(database_.execAndGet("SELECT state FROM shared").getString())};
  SQLite::Statement row(database_, "SELECT state FROM players WHERE account = ?");
  for (const std::string& account : accounts) {
    row.bind(1, account);
    if (row.executeStep()) saved.players.push_back(PlayerFromJson(Json::parse(row.getColumn(0).getString())));
    row.reset();
  }
  return saved;
}

}  // namespace server
