#pragma once

#include <optional>
#include <string>

#include "engine/json.h"
#include "frame/tables/enum_names.h"
#include "world/layout/map_info.h"

// Writes and reads whole records for the developer tools, below "Assets/Resources" of the working folder, and reads the
// layout texts of the maps. A record is anything that converts to and from JSON. File errors and broken texts throw.
class FileSystemManager {
 public:
  GAME_ENUM_IN_CLASS(FileType, FILE_XML, FILE_BINARY, FILE_JSON, FILE_STREAM)

  static FileSystemManager& GetInstance();

  inline static std::string ProjectFolder;  // where paths begin, with its slash; empty: the working folder
  static std::string GetPath(FileType type, const std::string& name);

  template <class T>
  bool SerializeObjectToJson(const T& data, const std::string& fileName) {
    return WriteJson(data, fileName);
  }

  template <class T>
  T DecodeStreamToObject(const std::string& path) {  // JSON in UTF-16 with a mark, or in UTF-8
    return ReadJson(path).get<T>();
  }

  // The layout text kept under `key` in DataManager; nothing when there is none.
  std::optional<MapInfo> GetMapData(const std::string& key);

 private:
  static bool WriteJson(const engine::Json& data, const std::string& fileName);
  static engine::Json ReadJson(const std::string& path);
};
