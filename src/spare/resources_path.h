#pragma once

#include <string>

// Folders by role, each ending in "/" but the first. Bundles take theirs from GameConfigs.
struct ResourcesPath {
  static constexpr const char* PlatformKey = "Android";

  static const std::string& dataPath();
  static const std::string& streamingAssetsPath();
  static const std::string& LocalBasePath();
  static const std::string& LocalDataPath();
  static const std::string& LocalTempPath();
  static const std::string& WritePath();
};
