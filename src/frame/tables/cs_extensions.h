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

}  // namespace CSExtensions
