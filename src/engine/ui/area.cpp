/*
 * Turns the texts of content into anchors and sizes. Anchors are looked up by name first and
 * otherwise read as four numbers; a size is one or two lengths, each a number or "auto".
 */
#include "engine/ui/area.h"

namespace engine {

Anchors Anchors::Parse(std::string_view text) {
  struct Named {
    std::string_view name;
    Anchors anchors;
  };
  // Equal corners make a point, different ones a span: "top-stretch" runs from 0,1 to 1,1, the
  // whole upper edge.
  static const Named kNamed[] = {
      {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}},
      {"stretch", {{0, 0}, {1, 1}}},
      {"top", {{0.5f, 1}, {0.5f, 1}}},
      {"bottom", {{0.5f, 0}, {0.5f, 0}}},
      {"left", {{0, 0.5f}, {0, 0.5f}}},
      {"right", {{1, 0.5f}, {1, 0.5f}}},
      {"top-left", {{0, 1}, {0, 1}}},
      {"top-right", {{1, 1}, {1, 1}}},
      {"bottom-left", {{0, 0}, {0, 0}}},
      {"bottom-right", {{1, 0}, {1, 0}}},
      {"top-stretch", {{0, 1}, {1, 1}}},
      {"bottom-stretch", {{0, 0}, {1, 0}}},
      {"left-stretch", {{0, 0}, {0, 1}}},
      {"right-stretch", {{1, 0}, {1, 1}}},
      {"center-stretch", {{0, 0.5f}, {1, 0.5f}}},
  };
  for (const Named& named : kNamed)
    if (named.name == text) return named.anchors;
  if (text.find(',') == std::string_view::npos) throw BadField("'" + std::string(text) + "' is no place to hang from");
  // Lower left corner first: "0,0.5,1,0.5" is the same as "center-stretch".
  Vec4 numbers;
  field_text::Parse(numbers, text);
  return {{numbers.x, numbers.y}, {numbers.z, numbers.w}};
}

void field_text::Kind<Extent>::Parse(Extent& to, std::string_view text, Object&) {
  const size_t comma = text.find(',');
  const auto length = [](std::string_view one) {
    float number = Extent::kAuto;
    if (one != "auto") field_text::Parse(number, one);
    return number;
  };
  const float first = length(text.substr(0, comma));
  // A single length counts for both sides; "200,auto" is 200 wide and as high as the content asks.
  to.length = {first, comma == std::string_view::npos ? first : length(text.substr(comma + 1))};
}

}  // namespace engine
