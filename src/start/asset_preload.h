#pragma once

#include <functional>
#include <initializer_list>
#include <string>

// Loads assets into the cache and tells of each one when it is there, or is known to be missing. What a launcher's
// loading bar counts.
class AssetPreload {
 public:
  using PathOf = std::string (*)(const std::string& name);  // one of GameConfigs

  explicit AssetPreload(std::function<void()> loaded) : loaded_(std::move(loaded)) {}

  int Assets(PathOf path, std::initializer_list<const char*> names);  // how many were asked for
  int Layouts();                                                      // of all maps
  int Asset(const std::string& path);
  int Characters();  // the template of every row of table "NPCInfos"

 private:
  std::function<void()> loaded_;
};

// What both launchers do once everything is loaded: the world's configuration and the characters.
void FinishPreload();
std::string LevelSceneName();  // "Level" + the current map's id
