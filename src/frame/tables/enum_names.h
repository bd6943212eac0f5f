#pragma once

#include <array>
#include <span>
#include <stdexcept>
#include <string_view>

// Defines `enum class Name : int` whose members' names can be read at run time (see cs_extensions.h). Values are plain
// numbers. In a namespace:
//   GAME_ENUM(EmployEvent, on_employ, on_dismissal, call_service, get_diamond);
//   GAME_ENUM(ModelType, Interactive = 1, Ornament, Basic);
// Inside a class: GAME_ENUM_IN_CLASS. Component fields of such a kind are written by name in content.
#define GAME_ENUM(Name, ...)             \
  enum class Name : int { __VA_ARGS__ }; \
  GAME_ENUM_TABLE(constexpr, Name, #__VA_ARGS__)
#define GAME_ENUM_IN_CLASS(Name, ...)    \
  enum class Name : int { __VA_ARGS__ }; \
  GAME_ENUM_TABLE(friend constexpr, Name, #__VA_ARGS__)

struct EnumName {
  std::string_view name;
  int value = 0;
};

namespace enum_names {

constexpr bool Blank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

constexpr std::string_view Trim(std::string_view text) {
  while (!text.empty() && Blank(text.front())) text.remove_prefix(1);
  while (!text.empty() && Blank(text.back())) text.remove_suffix(1);
  return text;
}

constexpr int Number(std::string_view text) {
  const bool negative = text.starts_with('-');
  if (negative) text.remove_prefix(1);
  if (text.empty()) throw std::invalid_argument("an enum's value must be a plain number");
  int number = 0;
  for (char digit : text) {
    if (digit < '0' || digit > '9') throw std::invalid_argument("an enum's value must be a plain number");
    number = number * 10 + (digit - '0');
  }
  return negative ? -number : number;
}

constexpr std::string_view CutAt(std::string_view& rest, char separator) {
  const size_t end = rest.find(separator);
  const std::string_view first = rest.substr(0, end);
  rest = end == rest.npos ? std::string_view() : rest.substr(end + 1);
  return Trim(first);
}

constexpr size_t Count(std::string_view members) {
  size_t count = 0;
  while (!Trim(members).empty()) {
    CutAt(members, ',');
    ++count;
  }
  return count;
}

template <size_t N>
constexpr std::array<EnumName, N> Parse(std::string_view members) {
  std::array<EnumName, N> table;
  int next = 0;
  for (EnumName& entry : table) {
    std::string_view value = CutAt(members, ',');
    entry.name = CutAt(value, '=');
    entry.value = value.empty() ? next : Number(Trim(value));
    next = entry.value + 1;
  }
  return table;
}

template <auto Members>
inline constexpr auto kTable = Parse<Count(Members())>(Members());

}  // namespace enum_names

#define GAME_ENUM_TABLE(Kind, Name, Members)                             \
  Kind std::span<const EnumName> MembersOf(Name) {                       \
    return enum_names::kTable<[] { return std::string_view(Members); }>; \
  }

// All members in the order they were written.
template <class E>
constexpr std::span<const EnumName> EnumNames() {
  return MembersOf(E{});
}

namespace CSExtensions {
int ParseEnum(std::span<const EnumName> members, std::string_view text);  // throws std::invalid_argument
}

namespace engine {
class Object;
namespace field_text {
template <class T>
struct Kind;

template <class E>
requires requires(E any) { MembersOf(any); }
struct Kind<E> {
  static void Parse(E& to, std::string_view text, Object&) {
    to = static_cast<E>(CSExtensions::ParseEnum(MembersOf(to), text));
  }
  static constexpr bool kFollows = false;
  static void Follow(E&) {}
};
}  // namespace field_text
}  // namespace engine
