/*
 * Stores records as JSON text and reads them back. Writing builds the path from a name, turns the
 * text into UTF-16 and replaces the file, while ReadJson takes a complete path and leaves the
 * decoding to TextAsset. GetMapData opens no file: it parses a text that DataManager already
 * holds, so the assets must be loaded first.
 */
#include "world/layout/file_system_manager.h"

#include <system_error>

#include "engine/assets/asset.h"
#include "engine/assets/files.h"
#include "engine/utf8.h"
#include "world/layout/data_manager.h"

using engine::Json;
using engine::TextAsset;

namespace {

std::string Read(const std::string& path) {
  std::optional<std::string> bytes = engine::ReadFile(path);
  if (!bytes) throw std::system_error(std::make_error_code(std::errc::no_such_file_or_directory), path);
  return *std::move(bytes);
}

std::string ToUtf16(std::string_view utf8) {
  // The byte order mark for little endian; `add` therefore writes the low byte of each unit first.
  std::string bytes = "\xff\xfe";
  const auto add = [&bytes](char32_t unit) {
    bytes += static_cast<char>(unit & 0xff);
    bytes += static_cast<char>(unit >> 8);
  };
  for (size_t at = 0; at < utf8.size();) {
    // Moves `at` past the character, which is why the loop has no step of its own.
    const char32_t point = engine::NextCharacter(utf8, at);
    if (point < 0x10000) {
      add(point);
    } else {
      // Beyond 0xffff a character takes two units: 0x1f600 becomes 0xd83d and 0xde00. The second
      // needs no subtraction, as 0x10000 does not touch the low ten bits.
      add(0xd800 + ((point - 0x10000) >> 10));
      add(0xdc00 + (point & 0x3ff));
    }
  }
  return bytes;
}

}  // namespace

FileSystemManager& FileSystemManager::GetInstance() {
  static FileSystemManager instance;
  return instance;
}

std::string FileSystemManager::GetPath(FileType type, const std::string& name) {
  switch (type) {
    case FileType::FILE_XML:
      return ProjectFolder + "Assets/Resources/Config/XMLData/" + name + ".xml";
    case FileType::FILE_BINARY:
      return ProjectFolder + "Assets/Resources/Config/BinaryData/" + name + ".dat";
    case FileType::FILE_JSON:
      return ProjectFolder + "Assets/Resources/Stage/" + name + ".json";
    case FileType::FILE_STREAM:
      return ProjectFolder + "Assets/Resources/Effects/configs/" + name + ".ccs";
  }
  return ProjectFolder + "Assets/Resources/configs/skills/StreamData/";
}

bool FileSystemManager::WriteJson(const Json& data, const std::string& fileName) {
  engine::ReplaceFile(GetPath(FileType::FILE_JSON, fileName), ToUtf16(data.dump()));
  return true;
}

Json FileSystemManager::ReadJson(const std::string& path) { return Json::parse(TextAsset(path, Read(path)).Text()); }

std::optional<MapInfo> FileSystemManager::GetMapData(const std::string& key) {
  const auto text = DataManager::Instance().Configuration<TextAsset>(key);
  // A text that is absent gives nothing, but one that does not parse throws.
  if (!text) return std::nullopt;
  return Json::parse(text->Text()).get<MapInfo>();
}
