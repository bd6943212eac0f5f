/*
 * Holds drawings and materials against lists of what is supported. Both checks let XmlText collect
 * complaints while they go through the document, then have it throw them together and pass the
 * text on to the caller's mistakes. Errors other than ContentError go through to the caller.
 */
#include "tools/pack/drawing_checks.h"

#include <set>

#include "engine/assets/xml_text.h"
#include "engine/math.h"

namespace pack {

namespace {

using engine::XmlText;

// clang-format off
const std::set<std::string_view> kElements = {
    "svg", "g", "defs", "rect", "circle", "ellipse", "path", "polygon", "polyline", "line", "linearGradient",
    "radialGradient", "stop"};
// One list for all elements: an attribute passes even where its element has no use for it.
const std::set<std::string_view> kAttributes = {
    "cx", "cy", "d", "data-border", "fill", "fill-opacity", "fill-rule", "fx", "fy", "gradientTransform",
    "gradientUnits", "height", "id", "offset", "opacity", "points", "r", "rx", "ry", "stop-color", "stop-opacity",
    "stroke", "stroke-dasharray", "stroke-linecap", "stroke-linejoin", "stroke-opacity", "stroke-width", "transform",
    "viewBox", "width", "x", "x1", "x2", "xmlns", "y", "y1", "y2"};
// clang-format on
const std::set<std::string_view> kShaders = {"Build_In/Standard", "UI/Gray", "Water", "PJ Particles/PJAdditive"};

// Goes down the whole tree, and an unknown element does not stop it, so its children are checked
// as well.
void Check(pugi::xml_node node, XmlText& xml) {
  if (!kElements.contains(node.name())) xml.Complain(node, std::string("a picture has no <") + node.name() + ">");
  xml.AllowOnly(node, kAttributes);
  for (const char* name : {"fill", "stroke", "stop-color"}) {
    const std::string_view text = node.attribute(name).value();
    engine::Color color;
    // Read is called for its complaint alone and the color is dropped. Short ones such as "#fff"
    // (size 4) and values without a leading "#", such as "none" or "url(#a)", are not put to it.
    if (text.starts_with('#') && text.size() != 4) xml.Read(node, name, color);
  }
  for (const pugi::xml_node child : node.children())
    if (child.type() == pugi::node_element) Check(child, xml);
}

}  // namespace

void CheckPicture(const engine::ContentFile& svg, engine::Mistakes& mistakes) {
  try {
    XmlText xml(svg.text, svg.name);
    Check(xml.Root(), xml);
    xml.ThrowMistakes();
  } catch (const engine::ContentError& error) {
    mistakes.Add(error.what());
  }
}

void CheckMaterial(const engine::ContentFile& material, engine::Mistakes& mistakes) {
  try {
    XmlText xml(material.text, material.name);
    const pugi::xml_node root = xml.Root();
    if (std::string_view(root.name()) != "material") xml.Complain(root, "a material begins with <material>");
    const std::string shader = root.attribute("shader").value();
    // A missing attribute reads as an empty string, so a material that names no shader is
    // accepted.
    if (!shader.empty() && !kShaders.contains(shader)) xml.Complain(root, "no shader is called '" + shader + "'");
    xml.ThrowMistakes();
  } catch (const engine::ContentError& error) {
    mistakes.Add(error.what());
  }
}

}  // namespace pack
