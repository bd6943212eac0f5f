/*
 * Reads models made of shapes from XML files, keeps them in memory, and writes them out again at
 * another place. Find parses a file on first use and measures its bounds as shapes are added.
 * Place copies the shapes of such a model, transforms and colours the copies and hands them to
 * WriteShape. ToVec and ToText convert between vectors and their text form.
 */
#include "tools/plan/models.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <pugixml.hpp>
#include <stdexcept>

#include "tools/plan/tables.h"

namespace plan {
namespace {

Vec Euler(Vec v, Vec degrees) {  // about z, then x, then y
  const double z = degrees.z * std::numbers::pi / 180, x = degrees.x * std::numbers::pi / 180;
  v = {v.x * std::cos(z) - v.y * std::sin(z), v.x * std::sin(z) + v.y * std::cos(z), v.z};
  v = {v.x, v.y * std::cos(x) - v.z * std::sin(x), v.y * std::sin(x) + v.z * std::cos(x)};
  return Turn(v, degrees.y);
}

void Grow(Model& model, const Shape& shape) {
  for (int corner = 0; corner < 8; ++corner) {
    // The three bits of corner choose the sides: 5 is high x, low y, high z. Round shapes are
    // measured by their surrounding box too, so the bounds may be larger than the shape.
    const Vec half{corner & 1 ? .5 : -.5, corner & 2 ? .5 : -.5, corner & 4 ? .5 : -.5};
    const Vec p = shape.at + Euler({half.x * shape.size.x, half.y * shape.size.y, half.z * shape.size.z}, shape.rot);
    model.low = {std::min(model.low.x, p.x), std::min(model.low.y, p.y), std::min(model.low.z, p.z)};
    model.high = {std::max(model.high.x, p.x), std::max(model.high.y, p.y), std::max(model.high.z, p.z)};
  }
}

}  // namespace

Vec ToVec(const std::string& text) {
  const auto parts = Split(text, ',');
  if (parts.size() != 1 && parts.size() != 3) throw std::runtime_error("\"" + text + "\" is not x,y,z");
  const double x = ToNumber(parts[0]);
  return parts.size() == 1 ? Vec{x, x, x} : Vec{x, ToNumber(parts[1]), ToNumber(parts[2])};
}

std::string ToText(Vec v) {
  // Adding 0.0 removes the sign of a negative zero: -0.0004 rounds to -0 and is written as 0.
  const auto round = [](double d) { return std::round(d * 1000) / 1000 + 0.0; };
  return fmt::format("{},{},{}", round(v.x), round(v.y), round(v.z));
}

// The pointer stays valid as long as this object, because a std::map does not move its entries. A
// missing file is not remembered and is looked up on disk again each time. The map has no lock, so
// threads need objects of their own.
const Model* Models::Find(const std::string& name) {
  if (const auto found = known_.find(name); found != known_.end()) return &found->second;
  const auto file = folder_ / (name + ".xml");
  if (!std::filesystem::exists(file)) return nullptr;
  pugi::xml_document document;
  const auto read = document.load_file(file.c_str());
  if (!read) throw std::runtime_error(fmt::format("content/models/{}.xml:1: {}", name, read.description()));
  // Reversed bounds, so that the first corner replaces them; a model without shapes keeps low
  // above high.
  Model model{.low = {1e9, 1e9, 1e9}, .high = {-1e9, -1e9, -1e9}};
  for (pugi::xml_node node : document.child("model")) {
    // Skips comments and text between elements, and leaves limbs out of both shapes and bounds.
    if (node.type() != pugi::node_element || std::string_view(node.name()) == "limb") continue;
    Shape shape{.kind = node.name()};
    // Attributes not known here are kept in more with a space in front, so WriteShape can append
    // them directly.
    for (pugi::xml_attribute a : node.attributes()) {
      const std::string key = a.name();
      if (key == "at")
        shape.at = ToVec(a.value());
      else if (key == "size")
        shape.size = ToVec(a.value());
      else if (key == "rot")
        shape.rot = ToVec(a.value());
      else if (key == "color")
        shape.color = a.value();
      else
        shape.more += fmt::format(" {}=\"{}\"", key, a.value());
    }
    Grow(model, shape);
    model.shapes.push_back(std::move(shape));
  }
  return &known_.emplace(name, std::move(model)).first->second;
}

std::string WriteShape(const Shape& shape) {
  const bool turned = shape.rot.x != 0 || shape.rot.y != 0 || shape.rot.z != 0;
  return fmt::format("  <{} at=\"{}\" size=\"{}\"{} color=\"{}\"{}/>\n", shape.kind, ToText(shape.at),
                     ToText(shape.size), turned ? " rot=\"" + ToText(shape.rot) + "\"" : "", shape.color, shape.more);
}

std::string Place(const Model& model, Vec at, double yaw, double scale, const std::vector<std::string>& colors) {
  std::string text;
  // Works on a copy, as the model belongs to the cache and is placed many times.
  for (Shape shape : model.shapes) {
    // Scaled and turned about the model's origin before it is moved; after the move, the offset
    // itself would be scaled and turned.
    shape.at = Turn(shape.at * scale, yaw) + at;
    shape.size = shape.size * scale;
    // Adding the yaw is enough for tilted shapes too, because the turn about y is applied last.
    shape.rot.y += yaw;
    if (shape.color.starts_with('$')) {
      // "$1" takes the second colour; with only two colours given, "$2" falls back to grey. Text
      // after the "$" that does not start with a number makes stoul throw.
      const size_t slot = std::stoul(shape.color.substr(1));
      shape.color = slot < colors.size() ? colors[slot] : "#cccccc";
    }
    text += WriteShape(shape);
  }
  return text;
}

}  // namespace plan
