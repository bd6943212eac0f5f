/*
 * Reads the size and stretch margins from an SVG's root element and keeps the text itself
 * unchanged.
 */
#include "engine/drawing/texture.h"

#include <cmath>

#include "engine/assets/xml_text.h"

namespace engine {

Texture::Texture(std::string name, std::string svg, const std::string& file)
    : AnyAsset(std::move(name)), svg_(std::move(svg)) {
  XmlText drawing(svg_, file.empty() ? Name() + ".svg" : file);
  const pugi::xml_node root = drawing.Root();
  Vec2 size(root.attribute("width").as_float(), root.attribute("height").as_float());
  // If either length is missing or not positive, both come from the viewBox: "0 0 64 32" gives 64
  // by 32. Fewer than four numbers give zero, which the check below refuses.
  if (size.x <= 0 || size.y <= 0) {
    float left, top;
    const char* box = root.attribute("viewBox").value();
    if (std::sscanf(box, "%f%*[ ,]%f%*[ ,]%f%*[ ,]%f", &left, &top, &size.x, &size.y) != 4) size = Vec2(0);
  }
  const auto fits = [](float length) { return length > 0 && length <= 8192; };
  if (std::string_view(root.name()) != "svg" || !fits(size.x) || !fits(size.y))
    drawing.Complain(root, "needs <svg> with width and height, or a viewBox");
  drawing.Read(root, "data-border", border_);
  drawing.ThrowMistakes();
  // Rounded up, so 10.2 becomes 11 and nothing is cut off.
  width_ = static_cast<int>(std::ceil(size.x));
  height_ = static_cast<int>(std::ceil(size.y));
}

}  // namespace engine
