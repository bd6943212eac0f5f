/*
 * Reads a material from the attributes of one XML element: "shader" and "keywords" have their own
 * meaning, and each other attribute is a setting whose type ReadSetting tells from its text.
 * Mistakes are gathered in the XmlText and thrown together at the end.
 */
#include <algorithm>

#include "engine/assets/asset_readers.h"
#include "engine/assets/xml_text.h"
#include "engine/drawing/material.h"

namespace engine {

namespace {

// The kind of a setting follows from its text.
void ReadSetting(Material& material, const std::string& name, std::string_view text) {
  const auto commas = std::count(text.begin(), text.end(), ',');
  // "0.5" is a float, "1,2" a vector and "#aa0000" a colour; whatever holds another character is
  // taken as the name of a texture.
  const bool numbers = !text.empty() && text.find_first_not_of("0123456789+-.e, ") == std::string_view::npos;
  if (text.starts_with('#')) {
    material.SetColor(name, Color::Parse(text));
  } else if (numbers && commas == 0) {
    float number = 0;
    field_text::Parse(number, text);
    material.SetFloat(name, number);
  } else if (numbers) {
    std::string four(text);
    // Fills up to four components: "1,2" has one comma and becomes "1,2,0,0".
    for (auto missing = commas; missing < 3; ++missing) four += ",0";
    Vec4 vector;
    field_text::Parse(vector, four);
    material.SetVector(name, vector);
  } else {
    material.SetTexture(name, FindAsset<Texture>(text));
  }
}

}  // namespace

Asset<AnyAsset> ReadMaterial(const PackedAsset& packed) {
  XmlText xml(packed.files.at(0).text, packed.files[0].name);
  const pugi::xml_node root = xml.Root();
  auto material = std::make_shared<Material>(packed.name);
  for (const pugi::xml_attribute attribute : root.attributes()) {
    const std::string name = attribute.name();
    // Caught for each attribute, so that one bad value doesn't hide mistakes in the next.
    try {
      if (name == "shader") {
        material->SetShader(attribute.value());
      } else if (name == "keywords") {
        for (std::string_view keyword : field_text::Split(attribute.value(), "; "))
          if (!keyword.empty()) material->EnableKeyword(std::string(keyword));
      } else {
        ReadSetting(*material, name, attribute.value());
      }
    } catch (const std::invalid_argument& error) {
      xml.Complain(root, name + ": " + error.what());
    }
  }
  xml.ThrowMistakes();
  return material;
}

}  // namespace engine
