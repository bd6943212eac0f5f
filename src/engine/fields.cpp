/*
 * Turns the text of fields into values, and throws BadField where it makes no sense. Numbers,
 * vectors and rotations all end in one strict number parser; lists and layer masks go through
 * Split first. References are looked up in the object tree, starting from the object that owns the
 * field.
 */
#include "engine/fields.h"

#include <charconv>

namespace engine::field_text {

namespace {

template <class T>
void ParseNumber(T& to, std::string_view text, const char* wanted) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  // The whole text must be used up: "12px" is refused, and so is "1.5" for a whole number.
  // from_chars ignores the locale, so the decimal sign is a point everywhere.
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), to);
  if (error != std::errc() || end != text.data() + text.size()) {
    throw BadField("'" + std::string(text) + "' is no " + wanted);
  }
}

// "1,2,3" into `count` numbers; a single one fills them all.
void ParseNumbers(float* to, int count, std::string_view text) {
  // The loop eats `text`; the message needs all of it.
  const std::string_view whole = text;
  for (int i = 0; i < count; ++i) {
    const size_t comma = text.find(',');
    ParseNumber(to[i], text.substr(0, comma), "number");
    if (comma == std::string_view::npos) {
      if (i == 0) std::fill(to + 1, to + count, to[0]);
      // For three numbers, "1,2" leaves the loop here with too few, and "1,2,3,4" runs past its
      // end with a comma left; both reach the throw. Numbers read until then have already been
      // written.
      if (i == 0 || i == count - 1) return;
      break;
    }
    text.remove_prefix(comma + 1);
  }
  throw BadField("'" + std::string(whole) + "' must be " + std::to_string(count) + " numbers");
}

}  // namespace

void Parse(bool& to, std::string_view text) {
  if (text != "true" && text != "false") throw BadField("'" + std::string(text) + "' is neither true nor false");
  to = text == "true";
}
void Parse(int& to, std::string_view text) { ParseNumber(to, text, "whole number"); }
void Parse(int64_t& to, std::string_view text) { ParseNumber(to, text, "whole number"); }
void Parse(float& to, std::string_view text) { ParseNumber(to, text, "number"); }
void Parse(double& to, std::string_view text) { ParseNumber(to, text, "number"); }
void Parse(std::string& to, std::string_view text) { to = text; }
// Writes through the address of x, so the members must lie one after another in memory.
void Parse(Vec2& to, std::string_view text) { ParseNumbers(&to.x, 2, text); }
void Parse(Vec3& to, std::string_view text) { ParseNumbers(&to.x, 3, text); }
void Parse(Vec4& to, std::string_view text) { ParseNumbers(&to.x, 4, text); }
void Parse(Quat& to, std::string_view text) {
  Vec3 degrees;
  Parse(degrees, text);
  to = FromEuler(degrees);
}
void Parse(Color& to, std::string_view text) { to = Color::Parse(text); }
void Parse(LayerMask& to, std::string_view text) {
  to = text.empty() ? kAllLayers : 0;
  for (std::string_view name : Split(text)) {
    const int layer = LayerNumber(name);
    // LayerNumber answers 0 for an unknown name, which is also "Default"; comparing the names
    // tells the two apart. An empty name, as in "Water;;UI", is refused here too.
    if (LayerName(layer) != name) throw BadField("no layer is called '" + std::string(name) + "'");
    to |= 1u << layer;
  }
}

Ref<Object> FindReference(std::string_view path, Object& owner) {
  Ref<Object> from = &owner;
  if (path == ".") return from;
  std::string_view rest = path;
  if (path.starts_with('/')) {
    rest.remove_prefix(1);
    while (from->Parent()) from = from->Parent();
  }
  if (Ref<Object> found = from->Find(rest)) return found;
  throw BadField(owner.Path() + " has no child '" + std::string(path) + "'");
}

// `at` is a set of characters, each of which separates. "a; b;" gives "a" and "b", while "a;;b"
// has an empty part in the middle. The parts point into `list`, whose text must outlive them.
std::vector<std::string_view> Split(std::string_view list, std::string_view at) {
  std::vector<std::string_view> parts;
  while (!list.empty()) {
    const size_t end = std::min(list.find_first_of(at), list.size());
    std::string_view part = list.substr(0, end);
    while (part.starts_with(' ')) part.remove_prefix(1);
    while (part.ends_with(' ')) part.remove_suffix(1);
    parts.push_back(part);
    list.remove_prefix(std::min(end + 1, list.size()));
  }
  return parts;
}

}  // namespace engine::field_text
