/*
 * Parses a content file with pugixml and turns byte offsets in its text into line numbers, so that
 * each mistake can name its line.
 */
#include "engine/assets/xml_text.h"

namespace engine {

XmlText::XmlText(const std::string& text, std::string file) : text_(text), file_(std::move(file)) {
  const pugi::xml_parse_result result =
      document_.load_buffer(text_.data(), text_.size(), pugi::parse_default, pugi::encoding_utf8);
  if (!result) mistakes_.Add(file_, LineAt(text_, static_cast<size_t>(result.offset)), result.description());
  if (result && !Root()) mistakes_.Add(file_, 1, "no element");
  ThrowMistakes();
}

int XmlText::Line(pugi::xml_node node) const {
  const ptrdiff_t offset = node.offset_debug();
  return offset < 0 ? 1 : LineAt(text_, static_cast<size_t>(offset));
}

void XmlText::AllowOnly(pugi::xml_node node, const std::set<std::string_view>& attributes) {
  for (const pugi::xml_attribute attribute : node.attributes())
    if (!attributes.contains(attribute.name()))
      Complain(node, std::string("<") + node.name() + "> has no attribute '" + attribute.name() + "'");
}

}  // namespace engine
