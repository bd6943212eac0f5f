#include "engine/assets/settings.h"

#include <cerrno>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <system_error>
#include <utility>

#include "engine/assets/files.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace engine {

namespace {

using Json = nlohmann::json;

// The values that belong to the writable folder which the engine runs with at present.
class Store {
 public:
  static Store& The() {
    static auto& store = *new Store;  // usable until the very end of the process
    if (store.folder_ != Engine::Paths().persistent) {
      store.Save();
      store.Open(Engine::Paths().persistent);
    }
    return store;
  }

  const Json* Find(const std::string& key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &*found;
  }

  void Set(const std::string& key, const Json& value) {
    const Json* old = Find(key);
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
    changed_ = false;
    if (!unsaved_ || path_.empty()) return;
    try {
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
  void Open(const std::string& folder) {
    folder_ = folder;
    path_ = folder.empty() ? "" : folder + "/settings.json";
    values_ = Json::object();
    changed_ = unsaved_ = false;
    if (!std::filesystem::exists(path_)) return;
    const auto text = ReadFile(path_);
    if (!text)
      throw std::system_error(errno, std::generic_category(), std::exchange(path_, ""));  // and isn't overwritten
    Json read = Json::parse(*text, nullptr, false);
    if (read.is_object()) {
      values_ = std::move(read);
    } else {
      SetAside();
    }
  }

  void SetAside() {
    std::string aside = path_ + ".broken";
    for (int number = 2; std::filesystem::exists(aside); ++number) aside = path_ + ".broken" + std::to_string(number);
    std::error_code error;
    std::filesystem::rename(path_, aside, error);
    LogError("{} is damaged: all settings start anew, the old file is kept as {}", path_, error ? path_ : aside);
    if (error) path_.clear();  // nothing may overwrite it
  }

  std::string folder_, path_;  // no path: kept in memory only
  Json values_ = Json::object();
  bool changed_ = false;  // since the last try to save
  bool unsaved_ = false;
};

}  // namespace

bool Settings::Has(const std::string& key) { return Store::The().Find(key) != nullptr; }

int Settings::Int(const std::string& key, int fallback) {
  const Json* value = Store::The().Find(key);
  return value && value->is_number_integer() ? value->get<int>() : fallback;
}

float Settings::Float(const std::string& key, float fallback) {
  const Json* value = Store::The().Find(key);
  return value && value->is_number_float() ? value->get<float>() : fallback;
}

std::string Settings::Text(const std::string& key, const std::string& fallback) {
  const Json* value = Store::The().Find(key);
  return value && value->is_string() ? value->get<std::string>() : fallback;
}

void Settings::SetInt(const std::string& key, int value) { Store::The().Set(key, value); }
void Settings::SetFloat(const std::string& key, float value) { Store::The().Set(key, value); }
void Settings::SetText(const std::string& key, const std::string& value) { Store::The().Set(key, value); }
void Settings::Delete(const std::string& key) { Store::The().Delete(key); }
void Settings::DeleteAll() { Store::The().DeleteAll(); }
void Settings::Save() { Store::The().Save(); }
void Settings::SaveChanges() { Store::The().SaveChanges(); }

}  // namespace engine
