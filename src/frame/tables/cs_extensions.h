#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "frame/tables/enum_names.h"

// Enum values (defined with GAME_ENUM) to numbers and names and back, and a few small helpers.
namespace CSExtensions {

std::string NameOfValue(std::span<const EnumName> members, int value);

template <class E>
constexpr int EnumToInt(E value) {
  return static_cast<int>(value);
}
// "on_employ"; empty when no member has the value.
template <class E>
std::string EnumToString(E value) {
  return NameOfValue(EnumNames<E>(), static_cast<int>(value));
}
// The member of that name; also a number, or names joined by commas (their union). Throws std::invalid_argument.
template <class E>
E StringToEnum(std::string_view text) {
  return static_cast<E>(ParseEnum(EnumNames<E>(), text));
}
template <class E>
constexpr E IntToEnum(int value) {
  return static_cast<E>(value);
}
template <class E>
E IntToEnum(std::string_view text) {
  return StringToEnum<E>(text);
}

// Descriptions of members, where an enum has some: a function found by the enum's namespace,
//   std::string DescriptionOf(CardType card);   // empty: none
template <class E>
std::string GetDescription(E value, bool nameInstead = true) {
  const std::string name = EnumToString(value);
  if (name.empty()) return "";
  if constexpr (requires { DescriptionOf(value); }) {
    if (std::string text = DescriptionOf(value); !text.empty()) return text;
  }
  return nameInstead ? name : "";
}

// Every member's number with its text, in ascending order of the numbers read as unsigned.
template <class E, class GetText>
std::vector<std::pair<int, std::string>> EnumToDictionary(const GetText& getText) {
  std::vector<std::pair<int, std::string>> texts;
  for (const EnumName& member : EnumNames<E>()) texts.emplace_back(member.value, getText(static_cast<E>(member.value)));
  std::ranges::sort(texts, {}, [](const auto& entry) { return static_cast<unsigned>(entry.first); });
  return texts;
}

template <class Interface, class T>
bool IsRealizedInterface(const T& object) {
  return dynamic_cast<const Interface*>(&object) != nullptr;
}

constexpr int Normalize(int value) { return (value > 0) - (value < 0); }
constexpr int Normalize(float value) { return (value > 0) - (value < 0); }

// A flat JSON object of texts, in the table's order. Empty values become one blank, backslashes become slashes.
std::string ToJsonData(const std::vector<std::pair<std::string, std::string>>& table);

}  // namespace CSExtensions
