#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/math.h"

namespace engine {

// A picture as its author drew it: SVG text, which the display turns into pixels at the size it needs.
class Texture : public AnyAsset {
 public:
  // Throws ContentError when the text is no drawing with a size; `file` is named in the message.
  Texture(std::string name, std::string svg, const std::string& file = "");
  int Width() const { return width_; }
  int Height() const { return height_; }
  const std::string& Svg() const { return svg_; }  // empty for a render target
  // Margins that keep their size when the picture is stretched: left, bottom, right, top.
  Vec4 Border() const { return border_; }

 protected:
  Texture(std::string name, int width, int height) : AnyAsset(std::move(name)), width_(width), height_(height) {}

 private:
  std::string svg_;
  int width_ = 0, height_ = 0;
  Vec4 border_{0};
};

// What a camera draws into instead of the window.
class RenderTexture final : public Texture {
 public:
  RenderTexture(int width, int height) : Texture("RenderTexture", width, height) {}
};

}  // namespace engine
