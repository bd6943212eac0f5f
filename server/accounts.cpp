#include "server/accounts.h"

#include <SQLiteCpp/Statement.h>
#include <SQLiteCpp/VariadicBind.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <ctime>
#include <fstream>
#include <stdexcept>

#include "server/chance.h"

namespace server {
namespace {

namespace fs = std::filesystem;

constexpr int kVersion = 1;
constexpr const char* kTables = R"(
  CREATE TABLE players (number INTEGER PRIMARY KEY, account TEXT UNIQUE, device TEXT, state TEXT);
  CREATE INDEX devices ON players (device);
  CREATE TABLE shared (id INTEGER PRIMARY KEY, state TEXT);
  PRAGMA user_version = 1)";
constexpr const char* kBegin = "BEGIN IMMEDIATE";      // one is open all the time
constexpr double kLatest = 60.0 * 365 * 24 * 60 * 60;  // the client counts seconds in 32 bits
constexpr std::chrono::minutes kCopyEvery{10};

SQLite::Database InMemory() { return {":memory:", SQLite::OPEN_READWRITE}; }

SQLite::Database OnlyForOwner(const fs::path& file) {
  if (!std::ofstream(file, std::ios::app))
    throw std::runtime_error(fmt::format("can't write '{}': {}", file.string(), std::strerror(errno)));
  fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
  return {file, SQLite::OPEN_READWRITE};
}

// The time of the players' clock when this file was written; 0 when there is none that can be read.
double SavedAt(const fs::path& file) try {
  SQLite::Database database(file, SQLite::OPEN_READWRITE);
  return Json::parse(database.execAndGet("SELECT state FROM shared").getString()).value("clock", 0.0);
} catch (const std::exception&) {
  return 0;
}

StoredAccounts ReadEarlier(const fs::path& copy, const fs::path& old) {
  if (!fs::exists(copy)) return ReadOldFile(old);
  SQLite::Database database = OnlyForOwner(copy);
  return ReadDatabase(database);
}

std::string Text(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

}  // namespace

Accounts::Accounts(fs::path file) : file_(std::move(file)), database_(InMemory()) {
  if (file_.empty()) {
    database_.exec(kTables);
    database_.exec(kBegin);
    return;
  }
  std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is an error of the write, not the end of the program
  file_ = fs::absolute(file_).replace_extension(".db");
  copy_ = file_.string() + ".last";
  fs::create_directories(file_.parent_path());
  Lock();
  try {
    Load();
  } catch (const SQLite::Exception& error) {
    throw std::runtime_error(fmt::format("can't use '{}': {}", file_.string(), error.what()));
  }
}

Accounts::~Accounts() {
  database_.tryExec("ROLLBACK");
  next_copy_ = {};
  KeepCopy();
  if (lock_ >= 0) ::close(lock_);
}

// The database's own lock is given up between two transactions.
void Accounts::Lock() {
  lock_ = ::open((file_.string() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (::lockf(lock_, F_TLOCK, 0) != 0 && (errno == EACCES || errno == EAGAIN)) Used();
}

void Accounts::Used() const {
  throw std::runtime_error(fmt::format("another server uses the accounts in '{}'", file_.string()));
}

void Accounts::Load() {
  const bool empty = !fs::exists(file_) || fs::is_empty(file_);
  Open();
  StoredAccounts stored;
  if (!empty) stored = ReadDatabase(database_);
  if (stored.version > kVersion)
    throw std::runtime_error(fmt::format("'{}' belongs to a newer version of the game", file_.string()));
  if (stored.shared.value("clock", kLatest) < SavedAt(copy_)) {  // its log got lost, or is another's
    stored.whole = false;
    StoredAccounts newer = ReadEarlier(copy_, {});
    Take(newer);
  }
  Take(stored);
  if (empty || !stored.whole) Renew(empty);
}

void Accounts::Open() {
  database_ = OnlyForOwner(file_);
  database_.tryExec("PRAGMA journal_mode = WAL");
  const int begun = database_.tryExec(kBegin) & 0xff;
  if (begun == SQLITE_FULL || begun == SQLITE_IOERR || begun == SQLITE_CANTOPEN)
    throw std::runtime_error(
        fmt::format("can't use '{0}' with '{0}-wal': {1}", file_.string(), database_.getErrorMsg()));
  if (begun == SQLITE_BUSY) Used();
}

// The copy gets everybody first: whatever happens until a new file is written, the next start finds them there.
void Accounts::SetAside() {
  std::string aside = fmt::format("{}.broken-{}", file_.string(), std::time(nullptr));
  while (fs::exists(aside)) aside += '+';
  database_ = InMemory();
  database_.exec(kTables);
  WriteChanges();
  Copy();
  fs::rename(file_, aside);
  spdlog::error("server: accounts damaged, or older than their copy; set aside as '{}'", aside);
  Open();
}

// Writes a new file. Players who are missing come from the last good copy, or from the file of before the database.
void Accounts::Renew(bool empty) {
  StoredAccounts earlier = ReadEarlier(copy_, fs::path(file_).replace_extension(".json"));
  Take(earlier);
  if (!players_.empty()) spdlog::info("server: {} players taken over into '{}'", players_.size(), file_.string());
  for (const auto& [account, player] : players_) changed_.insert(account);
  if (!empty) SetAside();
  database_.exec(kTables);
  Commit();
}

// Adds the players that aren't known yet.
void Accounts::Take(StoredAccounts& stored) {
  std::set<int> numbers;
  for (const auto& [account, player] : players_) numbers.insert(player.id);
  for (Player& player : stored.players)
    if (numbers.insert(player.id).second) players_.try_emplace(std::string(player.account), std::move(player));
  if (shared_.empty()) shared_ = std::move(stored.shared);
}

Player* Accounts::Find(const std::string& account) {
  const auto found = players_.find(account);
  return found == players_.end() ? nullptr : &found->second;
}

Player* Accounts::FindDevice(const std::string& device) {
  SQLite::Statement row(database_, "SELECT account FROM players WHERE device = ?");
  row.bind(1, device);
  return row.executeStep() ? Find(row.getColumn(0)) : nullptr;
}

Player* Accounts::Latest() {
  const auto latest = std::ranges::max_element(
      players_, {}, [](const auto& entry) { return entry.second.maps.at(entry.second.map_id).active_at; });
  return latest == players_.end() ? nullptr : &latest->second;
}

Player& Accounts::Add(Player player) {
  if (player.account.empty()) player.account = RandomHex(16);
  player.guid = RandomHex(8);
  player.id = database_.execAndGet("SELECT ifnull(max(number), 1000) + 1 FROM players");
  player.name = fmt::format("Player{}", player.id);
  const std::string account = player.account;
  Player& added = players_.emplace(account, std::move(player)).first->second;
  Changed(added);
  Write({account});
  return added;
}

void Accounts::Forget(const Player& player) {
  database_.tryExec(fmt::format("DELETE FROM players WHERE number = {}", player.id));
  changed_.erase(player.account);
  players_.erase(players_.find(player.account));
}

ClockState Accounts::Clock() const {
  const double time = shared_.value("clock", 0.0);
  return {time < kLatest ? time : 0, shared_.value("clock_ahead", 0.0)};
}

bool Accounts::Save(ClockState clock) {
  if (changed_.empty() && !failing_) return true;
  shared_["clock"] = clock.time;
  shared_["clock_ahead"] = clock.ahead;
  for (const bool first : {true, false}) try {
      Commit();
      break;
    } catch (const std::exception& error) {
      Begin();
      if (first) continue;
      if (!failing_) spdlog::error("server: accounts not saved, nothing is paid until they are: {}", error.what());
      failing_ = true;
      Undo();
      return false;
    }
  if (failing_) spdlog::info("server: accounts saved again");
  failing_ = false;
  return true;
}

void Accounts::Commit() {
  WriteChanges();
  database_.exec("COMMIT");
  changed_.clear();
  KeepCopy();
  database_.tryExec(kBegin);
}

void Accounts::WriteChanges() {
  Write(changed_);
  SQLite::Statement row(database_, "INSERT OR REPLACE INTO shared VALUES (1, ?)");
  row.bind(1, Text(shared_));
  row.exec();
}

void Accounts::Write(const std::set<std::string>& accounts) {
  SQLite::Statement row(database_, "INSERT OR REPLACE INTO players VALUES (?, ?, ?, ?)");
  for (const std::string& account : accounts) {
    const Player& player = players_.at(account);
    SQLite::bind(row, player.id, account, player.device, Text(ToJson(player)));
    row.exec();
    row.reset();
  }
}

// Without what wasn't committed. The database takes over what its log holds, whose room is used again: on a full disk
// the log can't grow.
void Accounts::Begin() {
  for (const char* step : {"ROLLBACK", "PRAGMA wal_checkpoint(RESTART)", kBegin}) database_.tryExec(step);
}

void Accounts::Undo() try {
  SQLite::Statement row(database_, "SELECT state FROM players WHERE account = ?");
  for (const std::string& account : changed_) {
    row.bind(1, account);
    if (row.executeStep()) players_.at(account) = PlayerFromJson(Json::parse(row.getColumn(0).getString()));
    row.reset();  // a new player has not been saved yet and stays
  }
  shared_ = Json::parse(database_.execAndGet("SELECT state FROM shared").getString());
} catch (const std::exception&) {  // a disk that can't be read, either: the rest stays, and is saved when it can be
}

void Accounts::KeepCopy() try {
  const auto now = std::chrono::steady_clock::now();
  if (file_.empty() || now < next_copy_) return;
  next_copy_ = now + kCopyEvery;
  Copy();
} catch (const std::exception& error) {
  spdlog::warn("server: can't keep a copy of the accounts: {}", error.what());
}

void Accounts::Copy() {
  const fs::path fresh = copy_.string() + ".new";
  fs::remove(fresh);
  OnlyForOwner(fresh);
  database_.backup(fresh.c_str(), SQLite::Database::Save);
  if (OnlyForOwner(fresh).execAndGet("PRAGMA integrity_check(1)").getString() != "ok")
    throw std::runtime_error("they are damaged");
  fs::rename(fresh, copy_);
}

}  // namespace server
