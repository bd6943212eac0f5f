/*
 * Holds a string with its style and lays it out when asked. Measure remembers the size for one
 * width, Layout the placed runs for one rectangle size, pivot and colour. WordsChanged drops both,
 * so a setter that alters the letters must go through it.
 */
#include "engine/ui/text.h"

#include <algorithm>
#include <cmath>

namespace engine {

ENGINE_COMPONENT(Text);

namespace {
constexpr float kSmallestFit = 10;
constexpr float kNearlyAsLarge = 0.85f;  // letters on one line, beside those on several
}  // namespace

void Text::Fields(engine::Fields& f) {
  Graphic::Fields(f);
  f("text", text_);
  f("fontSize", font_size_);
  f("align", align_);
  f("bold", bold_);
  f("tags", tags_);
  f("bestFit", best_fit_);
}

void Text::SetText(std::string text) {
  if (text_ == text) return;
  text_ = std::move(text);
  WordsChanged();
}

void Text::SetFontSize(float size) {
  font_size_ = size;
  WordsChanged();
}

void Text::SetTags(bool tags) {
  tags_ = tags;
  WordsChanged();
}

void Text::WordsChanged() {
  made_ = {};
  measured_for_ = -1;
  LookChanged();
}

TextStyle Text::Style() const { return {font_size_, Color(), bold_, tags_}; }

Vec2 Text::Measure(float width) const {
  if (measured_for_ != width) {
    TextLayout layout;
    LayOut(layout, text_, Style(), width);
    measured_ = layout.size;
    measured_for_ = width;
  }
  return measured_;
}

float Text::OwnLength(int axis) const {
  // The height follows from the width, never the reverse; 0 stands for no limit, as an automatic
  // width breaks no lines.
  if (axis == 1) return PreferredHeight(OwnRect()->Automatic(0) ? 0 : OwnRect()->Length(0));
  return PreferredSize().x;
}

const TextLayout& Text::Layout() const {
  const Rect& rect = *object()->GetOrAdd<Rect>();
  const Made wanted{rect.Size(), rect.Pivot(), Color()};
  if (made_ == wanted) return layout_;
  const Vec2 size = wanted.size;
  const float width = rect.Automatic(0) || size.x <= 0 ? kNoLimit : size.x;
  TextStyle style = Style();
  LayOut(layout_, text_, style, width, align_.min.x);
  // Takes one off the size at each pass until the text fits or the smallest size is reached.
  while (best_fit_ && style.size > kSmallestFit && (layout_.size.y > size.y || layout_.size.x > size.x)) {
    style.size = std::max(kSmallestFit, style.size - 1);
    LayOut(layout_, text_, style, width, align_.min.x);
  }
  if (style.size < font_size_ && layout_.lines > 1 && text_.find('\n') == text_.npos) {
    // Text 360 wide at size 36 gets size 30 on one line of 300. That is taken if the broken lines
    // had shrunk to 35 or less.
    const float on_one_line = std::floor(font_size_ * size.x / PreferredSize().x);
    if (on_one_line >= kNearlyAsLarge * style.size) {
      style.size = on_one_line;
      LayOut(layout_, text_, style, width, align_.min.x);
    }
  }
  const Area area = rect.Area();
  // Alignment 1 leaves the text at the top; with 0.5 and 40 free it starts 20 lower.
  const float free = size.y - layout_.size.y;
  const Vec2 top_left(width < kNoLimit ? area.min.x : area.Center().x - layout_.size.x / 2,
                      area.max.y - free * (1 - align_.min.y));
  layout_.start += top_left;
  for (TextRun& run : layout_.runs) run.at += top_left;
  made_ = wanted;
  return layout_;
}

}  // namespace engine
