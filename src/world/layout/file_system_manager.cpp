#include "world/layout/file_system_manager.h"

#include <pugixml.hpp>
#include <sstream>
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
  std::string bytes = "\xff\xfe";
  const auto add = [&bytes](char32_t unit) {
    bytes += static_cast<char>(unit & 0xff);
    bytes += static_cast<char>(unit >> 8);
  };
  for (size_t at = 0; at < utf8.size();) {
    const char32_t point = engine::NextCharacter(utf8, at);
    if (point < 0x10000) {
      add(point);
    } else {
      add(0xd800 + ((point - 0x10000) >> 10));
      add(0xdc00 + (point & 0x3ff));
    }
  }
  return bytes;
}

// Objects have an element a key, lists an <item> each; "kind" tells what a text stands for.
void ToXml(const Json& value, pugi::xml_node node) {
  node.append_attribute("kind") = value.type_name();
  if (value.is_structured())
    for (const auto& [key, child] : value.items())
      ToXml(child, node.append_child(value.is_object() ? key.c_str() : "item"));
  else
    node.text() = value.is_string() ? value.get_ref<const std::string&>().c_str() : value.dump().c_str();
}

Json FromXml(pugi::xml_node node) {
  const std::string_view kind = node.attribute("kind").value();
  const std::string text = node.text().get();
  if (kind == "string") return text;
  if (kind != "object" && kind != "array") return Json::parse(text);
  Json value = kind == "object" ? Json::object() : Json::array();
  for (pugi::xml_node child : node.children()) {
    if (kind == "object")
      value[child.name()] = FromXml(child);
    else
      value.push_back(FromXml(child));
  }
  return value;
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

bool FileSystemManager::WriteXml(const Json& data, const std::string& fileName) {
  pugi::xml_document document;
  ToXml(data, document.append_child("record"));
  std::ostringstream text;
  document.save(text, "", pugi::format_raw);
  engine::ReplaceFile(GetPath(FileType::FILE_XML, fileName), text.str());
  return true;
}

bool FileSystemManager::WriteBinary(const Json& data, const std::string& fileName) {
  const std::vector<uint8_t> bytes = Json::to_cbor(data);
  engine::ReplaceFile(GetPath(FileType::FILE_BINARY, fileName),
                      {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  return true;
}

bool FileSystemManager::WriteJson(const Json& data, const std::string& fileName) {
  engine::ReplaceFile(GetPath(FileType::FILE_JSON, fileName), ToUtf16(data.dump()));
  return true;
}

Json FileSystemManager::ReadXml(const std::string& path) {
  pugi::xml_document document;
  const std::string text = Read(path);
  const auto read = document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
  if (!read) throw std::runtime_error(path + ": " + read.description());
  return FromXml(document.document_element());
}

Json FileSystemManager::ReadBinary(const std::string& path) { return Json::from_cbor(Read(path)); }

Json FileSystemManager::ReadJson(const std::string& path) { return Json::parse(TextAsset(path, Read(path)).Text()); }

std::optional<MapInfo> FileSystemManager::GetMapData(const std::string& key) {
  const auto text = DataManager::Instance().Configuration<TextAsset>(key);
  if (!text) return std::nullopt;
  return Json::parse(text->Text()).get<MapInfo>();
}
