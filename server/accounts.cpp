#include "server/accounts.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spdlog/spdlog.h>
#include <sys/file.h>
#include <sys/random.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <ctime>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <system_error>

namespace server {
namespace {

constexpr int kFirstId = 1001;

std::runtime_error Failed(std::string_view what, const std::filesystem::path& file) {
  return std::runtime_error(
      fmt::format("can't {} '{}': {}", what, file.string(), std::generic_category().message(errno)));
}

class File {
 public:
  File(const std::filesystem::path& path, int flags) : number_(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (number_ < 0) throw Failed("open", path);
  }
  ~File() { ::close(number_); }
  File(const File&) = delete;
  int Number() const { return number_; }

 private:
  int number_;
};

void WriteDurably(const std::filesystem::path& path, std::string_view text) {
  const std::filesystem::path fresh = path.string() + ".new";
  {
    File file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    ::fchmod(file.Number(), 0600);
    while (!text.empty()) {
      const ssize_t written = ::write(file.Number(), text.data(), text.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) throw Failed("write", fresh);
      text.remove_prefix(static_cast<std::size_t>(written));
    }
    if (::fsync(file.Number()) != 0) throw Failed("write", fresh);
  }
  if (::rename(fresh.c_str(), path.c_str()) != 0) throw Failed("replace", path);
  File folder(path.parent_path(), O_RDONLY | O_DIRECTORY);
  ::fsync(folder.Number());
}

}  // namespace

std::string RandomHex(std::size_t bytes) {
  std::string raw(bytes, '\0');
  if (::getrandom(raw.data(), raw.size(), 0) != static_cast<ssize_t>(raw.size()))
    throw std::runtime_error("no secure random source");
  std::string text;
  for (char c : raw) text += fmt::format("{:02x}", static_cast<unsigned char>(c));
  return text;
}

Accounts::Accounts(std::filesystem::path file) : file_(std::move(file)) {
  if (file_.empty()) return;
  file_ = std::filesystem::absolute(file_);
  std::filesystem::create_directories(file_.parent_path());
  const std::string lock = file_.string() + ".lock";
  lock_ = ::open(lock.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (lock_ < 0) throw Failed("open", lock);
  try {
    if (::flock(lock_, LOCK_EX | LOCK_NB) != 0)
      throw std::runtime_error(fmt::format("another server uses the accounts in '{}'", file_.string()));
    if (std::filesystem::exists(file_)) Load();
  } catch (...) {
    ::close(lock_);
    throw;
  }
}

Accounts::~Accounts() {
  if (lock_ >= 0) ::close(lock_);
}

void Accounts::Load() {
  std::ifstream stream(file_, std::ios::binary);
  if (!stream) throw Failed("read", file_);
  const std::string text{std::istreambuf_iterator<char>(stream), {}};
  try {
    const Json json = Json::parse(text);
    clock_ahead_ = json.at("clock_ahead");
    for (const Json& entry : json.at("players")) {
      Player player = PlayerFromJson(entry);
      texts_[player.account] = entry.dump();
      players_.emplace(player.account, std::move(player));
    }
  } catch (const Json::exception&) {  // its text would quote the file, and with it secrets
    players_.clear();
    texts_.clear();
    clock_ahead_ = 0;
    std::string aside = fmt::format("{}.broken-{}", file_.string(), std::time(nullptr));
    while (std::filesystem::exists(aside)) aside += '+';
    if (::rename(file_.c_str(), aside.c_str()) != 0) throw Failed("set aside", file_);
    spdlog::error("server: accounts file unreadable, set aside as '{}', starting without accounts", aside);
  }
}

Player* Accounts::Find(const std::string& account) {
  const auto found = players_.find(account);
  return found == players_.end() ? nullptr : &found->second;
}

Player* Accounts::FindDevice(const std::string& device) {
  for (auto& [account, player] : players_)
    if (player.device == device) return &player;
  return nullptr;
}

Player& Accounts::Add(Player player) {
  player.account = RandomHex(16);
  player.guid = RandomHex(8);
  player.id = kFirstId;
  for (const auto& [account, other] : players_) player.id = std::max(player.id, other.id + 1);
  player.name = fmt::format("Player{}", player.id);
  const std::string account = player.account;
  Player& added = players_.emplace(account, std::move(player)).first->second;
  Changed(added);
  return added;
}

void Accounts::Changed(const Player& player) {
  changed_ = true;
  texts_[player.account].clear();
}

bool Accounts::Save(double clock_ahead) {
  if (!changed_) return true;
  clock_ahead_ = clock_ahead;
  if (file_.empty()) return !(changed_ = false);
  std::string text = fmt::format("{{\"clock_ahead\":{},\"players\":[", clock_ahead);
  for (const auto& [account, player] : players_) {
    std::string& entry = texts_[account];
    if (entry.empty()) entry = ToJson(player).dump(-1, ' ', false, Json::error_handler_t::replace);
    if (text.back() != '[') text += ',';
    (text += '\n') += entry;
  }
  text += "\n]}\n";
  try {
    WriteDurably(file_, text);
    changed_ = failed_ = false;
  } catch (const std::exception& error) {
    if (!failed_) spdlog::error("server: accounts not saved, trying again with every change: {}", error.what());
    failed_ = true;
  }
  return !failed_;
}

}  // namespace server
