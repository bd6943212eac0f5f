#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "server/file_handle.h"
#include "server/stored_accounts.h"

namespace server {

// All players on the disk: a database, and a copy beside it that takes each save right after it. Either may be damaged
// or lose its log, and costs nobody anything. Other programs can read both meanwhile, but not write.
class AccountsFile {
 public:
  // Throws std::runtime_error when another server uses the file.
  explicit AccountsFile(const std::filesystem::path& file);

  struct Contents {
    std::vector<Player> players;
    Json shared;
  };
  // The first thing to do. Throws std::runtime_error when the disk or another program is in the way. Damaged accounts
  // are set aside and replaced by whole ones; without any, those in the .json beside them are taken over.
  Contents Load();

  // Writes these accounts; who isn't among the players is forgotten. After it returns a crash loses nothing. Throws
  // when that can't be had, and then everything is as it was last saved.
  void Save(const std::set<std::string>& accounts, const std::map<std::string, Player>& players, Json shared);
  Contents Saved(const std::set<std::string>& accounts);  // as last saved; new ones are missing

 private:
  struct Row {
    int number = 0;
    std::string account, device, state;  // without a state he is forgotten
  };
  struct Rows {
    std::vector<Row> players;
    std::string shared;
  };

  Row RowOf(const Player& player) const;
  static void Commit(SQLite::Database& database, const Rows& rows);
  void Renew(const Contents& contents);
  void SetAside();
  void Replace(const std::filesystem::path& file);
  void KeepCopy(const Rows& rows);

  std::filesystem::path file_, copy_file_;
  FileHandle lock_;            // keeps other servers out; the database's own is given up between two transactions
  SQLite::Database database_;  // always in a transaction
  std::optional<SQLite::Database> copy_;
  std::chrono::steady_clock::time_point next_copy_{};
  std::int64_t save_ = 0;  // the number of the last one
};

}  // namespace server
