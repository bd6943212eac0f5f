/*
 * Keeps the settings as one JSON object in memory and writes it to settings.json in the folder
 * given to Open. The static Settings methods pass on to a single Store; setters change memory
 * only, and Save or SaveChanges writes the whole object. Without a usable path everything works
 * but lasts no longer than the process.
 */
#include "engine/assets/settings.h"

#include <filesystem>
#include <nlohmann/json.hpp>
#include <system_error>
#include <utility>

#include "engine/assets/files.h"
#include "engine/log.h"

namespace engine {

namespace {

using Json = nlohmann::json;

// values_ is an object at all times, which looking up and erasing by key rely on.
class Store {
 public:
  static Store& Instance() {
    static auto& store = *new Store;  // usable until the very end of the process
    return store;
  }

  void Open(const std::string& folder) {
    // Starts from nothing, so changes not saved before a second Open are dropped. path_ is set
    // last: each early return leaves the store in memory only.
    path_.clear();
    values_ = Json::object();
    changed_ = unsaved_ = false;
    if (folder.empty()) return;
    const std::string path = folder + "/settings.json";
    if (std::filesystem::exists(path)) {
      // With exceptions off, broken JSON gives a discarded value, which is no object either, so
      // both kinds of damage end up in SetAside.
      Json read = Json::parse(ReadWhole(path), nullptr, false);
      if (!read.is_object() && !SetAside(path)) return;
      if (read.is_object()) values_ = std::move(read);
    }
    path_ = path;
  }

  // The pointer is good only until the next change to values_.
  const Json* Find(const std::string& key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &*found;
  }

  void Set(const std::string& key, const Json& value) {
    const Json* old = Find(key);
    // An equal value causes no write. Types are compared too, since the library holds 1 and 1.0 to
    // be equal.
    if (old && old->type() == value.type() && *old == value) return;
    values_[key] = value;
    changed_ = unsaved_ = true;
  }

  void Delete(const std::string& key) {
    if (values_.erase(key) > 0) changed_ = unsaved_ = true;
  }

  void DeleteAll() {
    values_ = Json::object();
    changed_ = unsaved_ = true;
  }

  // What could not be written is tried again with the next change and at the end of the run.
  void Save() {
    // Cleared even if writing then fails, so SaveChanges doesn't try again at each call; unsaved_
    // stays set, and an explicit Save still retries.
    changed_ = false;
    if (!unsaved_ || path_.empty()) return;
    try {
      // Invalid UTF-8 is replaced instead of throwing, so one bad text can't block saving the
      // rest. Only the owner may read the file.
      ReplaceFile(path_, values_.dump(1, '\t', false, Json::error_handler_t::replace) + "\n", 0600);
      unsaved_ = false;
    } catch (const std::exception& error) {
      LogError("settings are not saved: {}", error.what());
    }
  }

  void SaveChanges() {
    if (changed_) Save();
  }

 private:
  // False when the damaged file stays where it is: then nothing may overwrite it.
  static bool SetAside(const std::string& path) {
    std::string aside = path + ".broken";
    // Takes the first free name, ".broken", then ".broken2", ".broken3", so earlier damaged files
    // are kept.
    for (int number = 2; std::filesystem::exists(aside); ++number) aside = path + ".broken" + std::to_string(number);
    std::error_code error;
    std::filesystem::rename(path, aside, error);
    LogError("{} is damaged: all settings start anew, the old file is kept as {}", path, error ? path : aside);
    return !error;
  }

  std::string path_;  // none: kept in memory only
  Json values_ = Json::object();
  bool changed_ = false;  // since the last try to save
  bool unsaved_ = false;
};

}  // namespace

void Settings::Open(const std::string& folder) { Store::Instance().Open(folder); }
bool Settings::Has(const std::string& key) { return Store::Instance().Find(key) != nullptr; }

int Settings::Int(const std::string& key, int fallback) {
  const Json* value = Store::Instance().Find(key);
  // A value of another type counts as missing: a text under this key gives the fallback, although
  // Has says true.
  return value && value->is_number_integer() ? value->get<int>() : fallback;
}

std::string Settings::Text(const std::string& key, const std::string& fallback) {
  const Json* value = Store::Instance().Find(key);
  return value && value->is_string() ? value->get<std::string>() : fallback;
}

void Settings::SetInt(const std::string& key, int value) { Store::Instance().Set(key, value); }
void Settings::SetText(const std::string& key, const std::string& value) { Store::Instance().Set(key, value); }
void Settings::Delete(const std::string& key) { Store::Instance().Delete(key); }
void Settings::DeleteAll() { Store::Instance().DeleteAll(); }
void Settings::Save() { Store::Instance().Save(); }
void Settings::SaveChanges() { Store::Instance().SaveChanges(); }

}  // namespace engine
