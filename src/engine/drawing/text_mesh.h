/*
 * Holds a text with its colour and line height, and is listed while active so that others can find
 * it; the setters only store, and nothing is drawn here.
 */
#pragma once

#include <string>

#include "engine/listed.h"
#include "engine/math.h"

namespace engine {

class TextMesh final : public Listed<TextMesh> {
 public:
  void Fields(engine::Fields& f) override;
  const std::string& Text() const { return text_; }
  void SetText(std::string text) { text_ = std::move(text); }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }
  float Size() const { return size_; }  // height of a line in metres

 private:
  std::string text_;
  Color color_;
  float size_ = 1;
};

}  // namespace engine
