/*
 * Turns a JSON record into a file and back, either as CBOR or as XML. For XML, ToXml and FromXml
 * walk the tree recursively and must agree on the "kind" attribute, since the text alone does not
 * tell the number 1 from the string "1". SaveConfig takes a file name and has the path looked up,
 * whereas the two readers expect a finished path.
 */
#include "spare/record_files.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/assets/files.h"

using engine::Json;

namespace {

// Objects have an element a key, lists an <item> each; "kind" tells what a text stands for.
void ToXml(const Json& value, pugi::xml_node node) {
  // The names come from the JSON library, and FromXml compares against the same words.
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
  // Numbers, booleans and null were written as JSON text, so "1.5" or "true" is parsed back to its
  // own type.
  if (kind != "object" && kind != "array") return Json::parse(text);
  // Starts from an empty container, so an element without children comes back as {} or [] and not
  // as null.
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

void RecordFiles::SaveConfig(const Json& data, FileType type, const std::string& fileName) {
  const std::string path = FileSystemManager::GetPath(type, fileName);
  if (type == FileType::FILE_BINARY) {
    const std::vector<uint8_t> bytes = Json::to_cbor(data);
    engine::ReplaceFile(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  } else if (type == FileType::FILE_XML) {
    pugi::xml_document document;
    ToXml(data, document.append_child("record"));
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    engine::ReplaceFile(path, text.str());
  }
}

Json RecordFiles::ReadXml(const std::string& path) {
  pugi::xml_document document;
  // By default the parser drops text made up of blanks alone; this flag keeps it where it is an
  // element's sole child, so a string of spaces survives.
  const auto read = document.load_file(path.c_str(), pugi::parse_default | pugi::parse_ws_pcdata_single);
  if (!read) throw std::runtime_error(path + ": " + read.description());
  return FromXml(document.document_element());
}

Json RecordFiles::ReadBinary(const std::string& path) {
  const std::optional<std::string> bytes = engine::ReadFile(path);
  if (!bytes) throw std::runtime_error(path + ": missing");
  return Json::from_cbor(*bytes);
}
