/*
 * Parses JSON without throwing on malformed text and reads plain values through their text form,
 * so 12 and "12" give the same number. Int and Real build on Text, and the list readers apply Int
 * or Text to each element.
 */
#include "net/json_text.h"

#include <fmt/format.h>

#include "frame/tables/extension_string.h"

namespace JsonText {

Json Parse(std::string_view text) {
  constexpr int kDeepest = 64;  // levels; copying and writing a value takes the stack for each
  bool too_deep = false;
  const auto limit = [&too_deep](int depth, Json::parse_event_t, const Json&) {
    // Stays set once raised, so nothing after the first too deep value is kept, and the whole
    // result becomes null.
    too_deep = too_deep || depth > kDeepest;
    return !too_deep;
  };
  Json value = Json::parse(text, limit, false);
  return too_deep || value.is_discarded() ? Json() : value;
}

Json Object(std::string_view text) {
  Json value = Parse(text);
  return value.is_object() ? value : Json::object();
}

std::string Text(const Json& value) {
  if (value.is_string()) return value.get<std::string>();
  if (value.is_null()) return "";
  if (value.is_number_float()) return fmt::format("{}", value.get<double>());
  // Whole numbers, booleans, lists and objects come out as JSON: true gives "true".
  return value.dump();
}

int Int(const Json& value) { return ToInt(Text(value)); }
float Real(const Json& value) { return ToFloat(Text(value)); }

std::vector<int> Ints(const Json& list) {
  std::vector<int> values;
  if (list.is_array())
    for (const Json& one : list) values.push_back(Int(one));
  return values;
}

std::vector<std::string> Texts(const Json& list) {
  std::vector<std::string> texts;
  if (list.is_array())
    for (const Json& one : list) texts.push_back(Text(one));
  return texts;
}

}  // namespace JsonText
