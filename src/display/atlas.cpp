/*
 * Packs small pictures side by side into the layers of one texture and answers where each lies.
 * Add fills a row from the left, opens the next row below the tallest picture of the last, and
 * then the next layer. Pictures too large for this get a texture of their own. When the layers are
 * used up, Full stays true until Clear, which makes earlier Spots worthless.
 */
#include "display/atlas.h"

#include <algorithm>

namespace display {

namespace {

constexpr int kSide = 2048, kLayers = 4;
constexpr int kGap = 1;  // transparent pixels around each picture

Pixels SoftDot() {
  constexpr int side = 64;
  Pixels dot{side, side, {}};
  for (int i = 0; i < side * side; ++i) {
    const engine::Vec2 from_middle = engine::Vec2(i % side, i / side) + 0.5f - side / 2.f;
    const float share = std::max(1 - glm::length(from_middle) * 2 / side, 0.f);
    // The curve falls smoothly from 1 in the middle to 0 at the rim. The product copies one byte
    // into all four channels, which is white already multiplied by alpha: a share of 0.5 gives 127
    // in each.
    dot.rows.push_back(static_cast<uint32_t>(share * share * (3 - 2 * share) * 255) * 0x01010101u);
  }
  return dot;
}

}  // namespace

Texture NewTexture(int width, int height, int layers, const void* pixels) {
  auto texture = MakeGl<Texture>(glGenTextures);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, width, height, layers, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  // The default filter for shrinking expects mipmaps, and there are none; without this the texture
  // would be incomplete.
  for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
  for (GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D_ARRAY, edge, GL_CLAMP_TO_EDGE);
  return texture;
}

Atlas::Atlas() : texture_(NewTexture(kSide, kSide, kLayers, nullptr)) { Clear(); }

void Atlas::Clear() {
  alone_.clear();
  x_ = y_ = row_ = layer_ = 0;
  full_ = false;
  // White and the dot are added again, because their old places are given away. The old pixels
  // stay in the texture until new pictures cover them.
  white_ = Add({4, 4, std::vector<uint32_t>(16, 0xffffffff)});
  // Shrunk to the centre of the 4 × 4 square, so linear filtering meets nothing but white.
  white_.low = white_.high = (white_.low + white_.high) * 0.5f;
  dot_ = Add(SoftDot());
}

Spot Atlas::Add(const Pixels& pixels) {
  if (pixels.rows.empty()) return {};
  if (pixels.width > kSide / 2 || pixels.height > kSide / 2) return AddAlone(pixels);
  const int width = pixels.width + 2 * kGap, height = pixels.height + 2 * kGap;
  // At x 2000 a picture 60 wide needs 62 with its gaps and would end at 2062, so it starts a new
  // row.
  if (x_ + width > kSide) {
    y_ += row_;
    x_ = row_ = 0;
  }
  if (y_ + height > kSide) {
    ++layer_;
    x_ = y_ = row_ = 0;
  }
  if (layer_ >= kLayers) {
    full_ = true;
    return {};
  }
  // Starts as zeros, so the transparent frame is uploaded with the picture and covers whatever lay
  // there before.
  std::vector<uint32_t> framed(static_cast<size_t>(width) * height);
  for (int y = 0; y < pixels.height; ++y)
    std::copy_n(&pixels.rows[y * pixels.width], pixels.width, &framed[(y + kGap) * width + kGap]);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x_, y_, layer_, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, framed.data());
  const engine::Vec2 low(x_ + kGap, y_ + kGap), size(pixels.width, pixels.height);
  x_ += width;
  row_ = std::max(row_, height);
  const float side = kSide;
  return {texture_, static_cast<float>(layer_), low / side, (low + size) / side};
}

Spot Atlas::AddAlone(const Pixels& pixels) {
  alone_.push_back(NewTexture(pixels.width, pixels.height, 1, pixels.rows.data()));
  return {alone_.back(), 0, {0, 0}, {1, 1}};
}

}  // namespace display
