#pragma once

#include <limits>
#include <string_view>

#include "engine/fields.h"
#include "engine/math.h"

namespace engine {

// An upright rectangle, y up.
struct Area {
  Vec2 min{0}, max{0};
  Vec2 Size() const { return max - min; }
  Vec2 Center() const { return (min + max) * 0.5f; }
  bool Contains(Vec2 point) const { return point.x >= min.x && point.x < max.x && point.y >= min.y && point.y < max.y; }
  Area Common(const Area& other) const { return {glm::max(min, other.min), glm::min(max, other.max)}; }
  bool operator==(const Area&) const = default;
};

// Where something hangs in the rectangle around it, as shares of that: a point, or a span that it follows. 0,0 is the
// lower left corner. In content: "center", "stretch", "top", "bottom-left", "top-stretch" ... or "0,0.5,1,0.5".
struct Anchors {
  Vec2 min{0.5f}, max{0.5f};
  bool operator==(const Anchors&) const = default;
  static Anchors Parse(std::string_view text);  // throws BadField
};

// A size of which each side may be left to the content. In content: "200,40", "200,auto", "auto".
struct Extent {
  static constexpr float kAuto = std::numeric_limits<float>::infinity();
  Vec2 length{kAuto};
  bool Auto(int axis) const { return length[axis] == kAuto; }
};

template <>
struct field_text::Kind<Extent> {
  static void Parse(Extent& to, std::string_view text, Object&);
  static constexpr bool kFollows = false;
  static void Follow(Extent&) {}
};

template <>
struct field_text::Kind<Anchors> {
  static void Parse(Anchors& to, std::string_view text, Object&) { to = Anchors::Parse(text); }
  static constexpr bool kFollows = false;
  static void Follow(Anchors&) {}
};

}  // namespace engine
