/*
 * Converts places between layout text and numbers. ToVector, ToRotation and ToPositions rest on
 * Numbers, which throws when one is missing or unreadable.
 */
#include "world/layout/layout_text.h"

#include <fmt/format.h>

#include <array>
#include <stdexcept>

#include "frame/tables/extension_string.h"
#include "world/map_rules.h"

namespace layout_text {
namespace {

template <size_t N>
std::array<float, N> Numbers(std::string_view text) {
  const std::vector<std::string> parts = ToStrArray2(text, ',');
  std::array<float, N> numbers{};
  for (size_t i = 0; i < N; ++i) {
    const auto number = i < parts.size() ? ExtensionString::Number<float>(parts[i]) : std::nullopt;
    // Too few parts fail here, while extra ones are ignored: "1,2" is no vector, and "1,2,3,4"
    // reads as 1, 2, 3.
    if (!number) throw std::invalid_argument(fmt::format("\"{}\" is no place of {} numbers", text, N));
    numbers[i] = *number;
  }
  return numbers;
}

}  // namespace

engine::Vec3 ToVector(std::string_view text) {
  const auto [x, y, z] = Numbers<3>(text);
  return {x, y, z};
}

engine::Quat ToRotation(std::string_view text) {
  const auto [x, y, z, w] = Numbers<4>(text);
  // The text has w last, the constructor takes it first: "0,0,0,1" is no turn.
  return {w, x, y, z};
}

std::vector<engine::Vec3> ToPositions(std::string_view text) {
  std::vector<engine::Vec3> positions;
  for (const std::string& one : ToStrArray2(text, '|')) positions.push_back(ToVector(one));
  return positions;
}

// By default fmt writes the shortest form that reads back as the same float, so positions survive
// the round trip.
std::string ToText(engine::Vec3 v) { return fmt::format("{},{},{}", v.x, v.y, v.z); }
std::string ToText(engine::Quat q) { return fmt::format("{},{},{},{}", q.x, q.y, q.z, q.w); }

std::string RelationKey(engine::Vec3 position) { return map_rules::RelationKey(position.x, position.y, position.z); }

}  // namespace layout_text
