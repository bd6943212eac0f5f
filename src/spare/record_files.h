#pragma once

#include <string>

#include "engine/json.h"
#include "world/layout/file_system_manager.h"

// Whole records as XML or in a binary form, under the paths that FileSystemManager gives them. Errors throw.
struct RecordFiles {
  using FileType = FileSystemManager::FileType;

  static void SaveConfig(const engine::Json& data, FileType type, const std::string& fileName);  // nothing for others
  static engine::Json ReadXml(const std::string& path);
  static engine::Json ReadBinary(const std::string& path);
};
