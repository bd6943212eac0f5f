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
#include <csignal>
#include <ctime>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <system_error>

namespace server {
namespace {

constexpr int kFirstId = 1001;
constexpr double kLatest = 60.0 * 365 * 24 * 60 * 60;  // the client counts seconds in 32 bits
constexpr std::chrono::minutes kKeepEvery{10};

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

// What the file held from this place on is gone.
void WriteDurably(const std::filesystem::path& path, std::string_view text, std::size_t from = 0) {
  File file(path, O_WRONLY | O_CREAT);
  ::fchmod(file.Number(), 0600);
  const auto place = static_cast<off_t>(from);
  if (::ftruncate(file.Number(), place) != 0 || ::lseek(file.Number(), place, SEEK_SET) < 0)
    throw Failed("write", path);
  while (!text.empty()) {
    const ssize_t written = ::write(file.Number(), text.data(), text.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) throw Failed("write", path);
    text.remove_prefix(static_cast<std::size_t>(written));
  }
  if (::fsync(file.Number()) != 0) throw Failed("write", path);
}

// Files that are new in it, or have another name now, outlast a crash.
void KeepNames(const std::filesystem::path& folder) {
  File file(folder, O_RDONLY | O_DIRECTORY);
  ::fsync(file.Number());
}

// Puts one file in the place of another, so that there is always a whole one.
void Replace(const std::filesystem::path& fresh, const std::filesystem::path& path) {
  if (::rename(fresh.c_str(), path.c_str()) != 0) throw Failed("replace", path);
  KeepNames(path.parent_path());
}

// What the file holds now keeps a second name, also when the first one gets something new.
void KeepBeside(const std::filesystem::path& path, const std::filesystem::path& name) {
  const std::filesystem::path fresh = name.string() + ".new";
  std::error_code failed;
  std::filesystem::remove(fresh, failed);
  std::filesystem::create_hard_link(path, fresh, failed);
  if (!failed) std::filesystem::rename(fresh, name, failed);
  if (failed) spdlog::warn("server: can't keep '{}': {}", name.string(), failed.message());
}

// The players' lines of a file that makes no sense as a whole. Its head stands in the first line.
Json WhatIsWhole(std::string_view text) {
  Json json = {{"saves", 0}, {"clock", 0}, {"clock_ahead", 0}, {"players", Json::array()}};
  bool head = true;
  for (std::string_view line : Split(text, '\n')) {
    while (line.ends_with(',') || line.ends_with('\r')) line.remove_suffix(1);
    const Json part = Json::parse(std::string(line) + (head ? "]}" : ""), nullptr, false);
    if (!part.is_object()) {
      // damaged
    } else if (head) {
      for (const char* number : {"saves", "clock", "clock_ahead"}) json[number] = part.value(number, Json(0));
    } else {
      json["players"].push_back(part);
    }
    head = false;
  }
  return json;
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
  last_good_ = file_.string() + ".last";
  changes_ = file_.string() + ".changes";
  std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is an error of the write, not the end of the program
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
  if (!Read(file_)) Repair();
  ReadChanges();
}

void Accounts::Repair() {
  const std::size_t whole = players_.size();
  SetAside();
  if (std::filesystem::exists(last_good_)) Read(last_good_);
  kept_at_ = std::chrono::steady_clock::now();  // it stays for now: what replaces it holds no more than this
  spdlog::error("server: {} players read, {} more taken from '{}'", whole, players_.size() - whole,
                last_good_.string());
  for (const auto& [account, player] : players_) changed_.insert(account);
}

// Adds the players that aren't known yet. False when something in the file was damaged.
bool Accounts::Read(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw Failed("read", file);
  const std::string text{std::istreambuf_iterator<char>(stream), {}};
  Json json = Json::parse(text, nullptr, false);
  bool whole = json.is_object() && json.contains("players") && json["players"].is_array();
  if (!whole) json = WhatIsWhole(text);
  const auto keep = [&](const Json& number, auto& latest) {
    if (number.is_number() && number >= 0 && number < kLatest)
      latest = std::max(latest, number.get<std::remove_cvref_t<decltype(latest)>>());
    else
      whole = false;
  };
  keep(json.value("saves", Json(0)), saves_);
  keep(json.value("clock", Json(0)), clock_.time);  // older files have none
  keep(json.value("clock_ahead", Json()), clock_.ahead);
  for (const Json& entry : json["players"]) {
    try {
      Take(entry);
    } catch (const std::exception&) {  // its text would quote the file, and with it secrets
      whole = false;
    }
  }
  return whole;
}

// A line that a crash has cut off was told to nobody.
void Accounts::ReadChanges() {
  std::ifstream stream(changes_, std::ios::binary);
  const std::int64_t in_file = saves_;
  for (std::string line; std::getline(stream, line);) {
    try {
      const Json change = Json::parse(line);
      if (change.at("saves") <= in_file) continue;
      Player player = PlayerFromJson(change.at("player"));
      const std::string account = player.account;
      players_.insert_or_assign(account, std::move(player));
      saved_[account] = change.at("player").dump();
      saves_ = std::max(saves_, change.at("saves").get<std::int64_t>());
      clock_ = {std::max(clock_.time, change.at("clock").get<double>()), change.at("clock_ahead").get<double>()};
    } catch (const std::exception&) {  // its text would quote the line
      spdlog::error("server: a damaged line in '{}' is left out", changes_.string());
    }
  }
}

void Accounts::Take(const Json& entry) {
  Player player = PlayerFromJson(entry);
  const auto same_number = [&](const auto& other) { return other.second.id == player.id; };
  if (std::any_of(players_.begin(), players_.end(), same_number)) return;
  const std::string account = player.account;
  if (players_.emplace(account, std::move(player)).second) saved_[account] = entry.dump();
}

void Accounts::SetAside() {
  std::string aside = fmt::format("{}.broken-{}", file_.string(), std::time(nullptr));
  while (std::filesystem::exists(aside)) aside += '+';
  if (::rename(file_.c_str(), aside.c_str()) != 0) throw Failed("set aside", file_);
  spdlog::error("server: accounts file damaged, set aside as '{}'", aside);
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

Player* Accounts::FindNumber(int id) {
  for (auto& [account, player] : players_)
    if (player.id == id) return &player;
  return nullptr;
}

Player* Accounts::Latest() {
  Player* latest = nullptr;
  for (auto& [account, player] : players_)
    if (!latest || player.CurrentMap().active_at > latest->CurrentMap().active_at) latest = &player;
  return latest;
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

void Accounts::Changed(const Player& player) { changed_.insert(player.account); }

bool Accounts::Save(ClockState clock) {
  if (changed_.empty() && !failing_) return true;
  clock_ = clock;
  ++saves_;
  Entries fresh;
  for (const std::string& account : changed_)
    fresh[account] = ToJson(players_.at(account)).dump(-1, ' ', false, Json::error_handler_t::replace);
  try {
    if (!file_.empty()) Write(fresh);
  } catch (const std::exception& error) {
    if (!failing_) spdlog::error("server: accounts not saved, nothing is paid until they are: {}", error.what());
    failing_ = true;
    Undo();
    return false;
  }
  if (failing_) spdlog::info("server: accounts saved again");
  failing_ = false;
  changed_.clear();
  for (auto& [account, entry] : fresh) saved_[account] = std::move(entry);
  return true;
}

std::string Accounts::Head() const {
  return fmt::format(R"({{"saves":{},"clock":{:.0f},"clock_ahead":{})", saves_, clock_.time, clock_.ahead);
}

void Accounts::Write(const Entries& fresh) {
  const auto now = std::chrono::steady_clock::now();
  if (size_ > LargeFile && size_of_changes_ < size_ && now < whole_at_ + kKeepEvery) return WriteChanges(fresh);
  std::string text = Head() + ",\"players\":[";
  for (const auto& [account, player] : players_) {
    const auto found = fresh.find(account);
    if (text.back() != '[') text += ',';
    (text += '\n') += found == fresh.end() ? saved_.at(account) : found->second;
  }
  text += "\n]}\n";
  const std::filesystem::path whole = file_.string() + ".new";
  WriteDurably(whole, text);
  if (std::filesystem::exists(file_) && (kept_at_ == decltype(kept_at_){} || now > kept_at_ + kKeepEvery)) {
    KeepBeside(file_, last_good_);
    kept_at_ = now;
  }
  Replace(whole, file_);
  whole_at_ = now;
  size_ = text.size();
  size_of_changes_ = 0;
  std::error_code ignored;  // changes from before this file don't count any more
  std::filesystem::remove(changes_, ignored);
}

void Accounts::WriteChanges(const Entries& fresh) {
  std::string text;
  for (const auto& [account, entry] : fresh) text += Head() + ",\"player\":" + entry + "}\n";
  try {
    WriteDurably(changes_, text, size_of_changes_);
  } catch (...) {
    std::error_code ignored;  // the next one cuts off what is left, too
    std::filesystem::resize_file(changes_, size_of_changes_, ignored);
    throw;
  }
  if (size_of_changes_ == 0) KeepNames(file_.parent_path());
  size_of_changes_ += text.size();
}

// A new player has not been saved yet and stays.
void Accounts::Undo() {
  for (const std::string& account : changed_) {
    const auto found = saved_.find(account);
    if (found != saved_.end()) players_.at(account) = PlayerFromJson(Json::parse(found->second));
  }
}

}  // namespace server
