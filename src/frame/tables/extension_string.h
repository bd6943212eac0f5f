#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "frame/tables/cs_extensions.h"

// Reads the texts of table cells and server replies. A text that makes no sense is 0, false or a zero vector, and so is
// the empty text of a missing cell.
namespace ExtensionString {

// Of int, int64_t and float: nothing when the text is no such number. Blanks around and one sign are allowed.
template <class T>
std::optional<T> Number(std::string_view text);

int ToInt(std::string_view text);
int64_t ToLong(std::string_view text);
float ToFloat(std::string_view text);
bool ToBool01(std::string_view text);  // a number equal to 1

// "[a,b]" -> a, b: drops the first and the last character whatever they are; nothing for two characters or fewer.
std::vector<std::string> ToStrArray(std::string_view text, char separator = ',');
// "a,b" -> a, b
std::vector<std::string> ToStrArray2(std::string_view text, char separator);

engine::Vec4 ToVector(std::string_view text);  // "[x,y]", "[x,y,z]" or "[x,y,z,w]"

// The member of that name; also a number, or names joined by commas (their union). Throws std::invalid_argument.
template <class E>
E StringToEnum(std::string_view name) {
  return CSExtensions::StringToEnum<E>(name);
}

}  // namespace ExtensionString

using ExtensionString::ToFloat;
using ExtensionString::ToInt;
using ExtensionString::ToLong;
using ExtensionString::ToStrArray;
using ExtensionString::ToStrArray2;
