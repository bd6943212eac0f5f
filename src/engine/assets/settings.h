#pragma once

#include <string>

namespace engine {

// Small values kept between runs, in settings.json in the writable folder, which only its user can read. A key read as
// another kind than it was set gives the fallback.
class Settings {
 public:
  // Those of this folder from now on; without one they last as long as the program. Throws std::system_error when the
  // file can't be read, which then stays as it is.
  static void Open(const std::string& folder);

  static bool Has(const std::string& key);
  static int Int(const std::string& key, int fallback = 0);
  static std::string Text(const std::string& key, const std::string& fallback = "");
  static void SetInt(const std::string& key, int value);
  static void SetText(const std::string& key, const std::string& value);
  static void Delete(const std::string& key);
  static void DeleteAll();

  static void Save();         // now; the frame loop does so by itself
  static void SaveChanges();  // for the frame loop, at the end of each frame
};

}  // namespace engine
