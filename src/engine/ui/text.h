#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/text_layout.h"

namespace engine {

class Text final : public Graphic {
 public:
  Text() : Graphic(false) {}
  void Fields(engine::Fields& f) override;  // text, fontSize, align, bold, tags, bestFit

  const std::string& GetText() const { return text_; }  // with its tags
  void SetText(std::string text);
  float FontSize() const { return font_size_; }
  void SetFontSize(float size);
  void SetTags(bool tags);                                  // off: "<b>" is shown as it stands
  Vec2 PreferredSize() const { return Measure(kNoLimit); }  // without breaking lines
  float PreferredHeight(float width) const { return Measure(width > 0 ? width : kNoLimit).y; }
  float OwnLength(int axis) const override;

  // What to draw, seen from the rectangle's pivot. Stays until the text or the rectangle changes.
  const TextLayout& Layout() const;

 private:
  TextStyle Style() const;
  Vec2 Measure(float width) const;
  void WordsChanged();

  std::string text_;
  float font_size_ = 36;
  Anchors align_;
  bool bold_ = false, tags_ = true, best_fit_ = false;

  struct Made {  // for which size and colour the layout was made
    Vec2 size{-1};
    Vec2 pivot{0};
    engine::Color color;
    bool operator==(const Made&) const = default;
  };
  mutable TextLayout layout_;
  mutable Made made_;
  mutable Vec2 measured_{0};
  mutable float measured_for_ = -1;  // width; below 0: not measured
};

}  // namespace engine
