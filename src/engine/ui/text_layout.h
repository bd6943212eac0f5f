#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"

namespace engine {

struct TextStyle {
  float size = 36;  // of a Chinese character, in units
  Color color{};
  bool bold = false;
  bool tags = true;  // <color=#RRGGBB>, <color=red>, <size=24>, <b> are obeyed, not shown
};

// Characters of one look on one line.
struct TextRun {
  std::string_view text;  // in the layout's `words`
  Vec2 at{0};             // left end of the baseline
  float width = 0;        // as the metrics say; glyphs of another font are to be scaled to it
  float size = 0;
  Color color;
  bool bold = false;
};

struct TextLayout {
  std::string words;  // without the tags
  std::vector<TextRun> runs;
  Vec2 start{0};  // upper left corner of the first line, also of an empty text
  Vec2 size{0};
  int lines = 0;

  TextLayout() = default;
  TextLayout(const TextLayout&) = delete;  // runs point into words
  TextLayout& operator=(const TextLayout&) = delete;
};

constexpr float kNoLimit = 1e9f;

// Breaks the text into lines no wider than `width` and places them below each other, the first one's top at y 0.
// `align` is the share of free space left of each line.
void LayOut(TextLayout& to, std::string_view text, const TextStyle& style, float width = kNoLimit, float align = 0);
float TextWidth(std::string_view text, float size);  // of one line without tags

}  // namespace engine
