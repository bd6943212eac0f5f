#pragma once

#include <pugixml.hpp>
#include <set>
#include <string>

#include "engine/assets/content_text.h"
#include "engine/fields.h"

namespace engine {

// A parsed content file that tells the line of whatever is wrong in it.
class XmlText {
 public:
  XmlText(const std::string& text, std::string file);  // throws ContentError

  const std::string& File() const { return file_; }
  pugi::xml_node Root() const { return document_.document_element(); }
  int Line(pugi::xml_node node) const;

  // Sets `to` when the attribute is there; a text that makes no sense becomes a mistake.
  template <class T>
  void Read(pugi::xml_node node, const char* name, T& to) {
    const pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute) return;
    try {
      field_text::Parse(to, attribute.value());
    } catch (const std::invalid_argument& error) {
      Complain(node, std::string(name) + ": " + error.what());
    }
  }
  void AllowOnly(pugi::xml_node node, const std::set<std::string_view>& attributes);
  void Complain(pugi::xml_node node, std::string_view reason) { mistakes_.Add(file_, Line(node), reason); }
  void ThrowMistakes() const { mistakes_.Throw(); }

 private:
  const std::string text_, file_;
  pugi::xml_document document_;
  Mistakes mistakes_;
};

}  // namespace engine
