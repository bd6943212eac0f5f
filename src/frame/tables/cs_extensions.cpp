/*
 * Converts between enum values and their names by searching the member table that GAME_ENUM
 * builds.
 */
#include "frame/tables/cs_extensions.h"

#include <algorithm>
#include <stdexcept>

#include "frame/tables/extension_string.h"

namespace CSExtensions {
namespace {

int MemberValue(std::span<const EnumName> members, std::string_view name) {
  const auto member = std::ranges::find(members, name, &EnumName::name);
  if (member == members.end()) throw std::invalid_argument("no member is named '" + std::string(name) + "'");
  return member->value;
}

}  // namespace

int ParseEnum(std::span<const EnumName> members, std::string_view text) {
  // A number is taken as it is, without a check that some member has that value.
  if (const std::optional<int> number = ExtensionString::Number<int>(text)) return *number;
  int value = 0;
  // Values are joined bit by bit, so names worth 1 and 2 give 3. An empty part, as after a
  // trailing comma, throws.
  for (const std::string& name : ToStrArray2(text, ',')) value |= MemberValue(members, enum_names::Trim(name));
  return value;
}

std::string NameOfValue(std::span<const EnumName> members, int value) {
  const auto member = std::ranges::find(members, value, &EnumName::value);
  return member == members.end() ? "" : std::string(member->name);
}

}  // namespace CSExtensions
