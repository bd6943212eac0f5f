#pragma once

#include <span>

#include "engine/fields.h"

namespace engine {

// Content writes an enum by name once its values have names, in their order. Include this where they are declared:
//   inline std::span<const std::string_view> NamesOf(Side) { static constexpr std::string_view k[] = {"left", "right"};
//   ...
template <class E>
requires requires(E any) { NamesOf(any); }
struct field_text::Kind<E> {
  static void Parse(E& to, std::string_view text, Object&) {
    std::string known;
    int index = 0;
    for (std::string_view name : NamesOf(to)) {
      if (name == text) {
        to = static_cast<E>(index);
        return;
      }
      known += (index++ ? ", " : "") + std::string(name);
    }
    throw BadField("'" + std::string(text) + "' is none of " + known);
  }
  static constexpr bool kFollows = false;
  static void Follow(E&) {}
};

}  // namespace engine
