/*
 * Turns cell texts into numbers, lists and vectors. Number is strict, accepting the whole trimmed
 * text or nothing, and the To functions put 0 in place of nothing. ToVector combines ToStrArray
 * with ToFloat.
 */
#include "frame/tables/extension_string.h"

#include <array>
#include <charconv>

namespace ExtensionString {
namespace {}  // namespace

template <class T>
std::optional<T> Number(std::string_view text) {
  text = enum_names::Trim(text);
  // from_chars accepts a minus but no plus, so the plus is removed here. "+-5" becomes empty and
  // fails instead of reading as -5.
  if (text.starts_with('+')) text = text.substr(1).starts_with('-') ? std::string_view() : text.substr(1);
  if (text.find_first_of("nN") != text.npos) return std::nullopt;  // "nan", "infinity"
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Both tests are needed: overflow sets the error, while "12a", or "3.5" read as int, only leaves
  // `end` short of the text's end.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}
// The template's body is in this file, so another type needs its own line here to link.
template std::optional<int> Number(std::string_view);
template std::optional<int64_t> Number(std::string_view);
template std::optional<float> Number(std::string_view);

int ToInt(std::string_view text) { return Number<int>(text).value_or(0); }
int64_t ToLong(std::string_view text) { return Number<int64_t>(text).value_or(0); }
float ToFloat(std::string_view text) { return Number<float>(text).value_or(0); }
bool ToBool01(std::string_view text) { return ToInt(text) == 1; }

std::vector<std::string> ToStrArray(std::string_view text, char separator) {
  if (text.size() <= 2) return {};
  return ToStrArray2(text.substr(1, text.size() - 2), separator);
}

// Gives one part more than there are separators: "a,,b" has an empty middle part, and the empty
// text gives one empty part.
std::vector<std::string> ToStrArray2(std::string_view text, char separator) {
  std::vector<std::string> parts;
  for (;;) {
    const size_t end = text.find(separator);
    parts.emplace_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
  }
}

engine::Vec4 ToVector(std::string_view text) {
  const std::vector<std::string> parts = ToStrArray(text, ',');
  engine::Vec4 vector{0};
  if (parts.size() < 2 || parts.size() > 4) return vector;
  for (size_t i = 0; i < parts.size(); ++i) vector[static_cast<int>(i)] = ToFloat(parts[i]);
  return vector;
}

}  // namespace ExtensionString
