#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/math.h"
#include "frame/tables/cs_extensions.h"

// More of the helpers for enums, texts and paths.
namespace CSExtensions {

template <class E>
constexpr int EnumToInt(E value) {
  return static_cast<int>(value);
}
template <class E>
constexpr E IntToEnum(int value) {
  return static_cast<E>(value);
}
template <class E>
E IntToEnum(std::string_view text) {
  return StringToEnum<E>(text);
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

namespace ExtensionString {

bool ToBoolTrueOrFalse(std::string_view text);  // four characters long, as "true" is
bool ToBoolNotZero(std::string_view text);      // anything but "0"; also the empty text
engine::Vec3 ToVector3Array(std::string_view text, char separator);
engine::Quat ToQuaternion(std::string_view text, char separator);  // x, y, z as they stand, w = 1

}  // namespace ExtensionString

std::string GetRelativePath(std::string_view full_path, std::string_view root);
std::string GetAbsolutelyPath(std::string_view relative_path, std::string_view root);
std::vector<std::string> GetFilesPath(const std::string& folder);  // of every file below; empty when it is missing
