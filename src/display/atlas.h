#pragma once

#include <cstdint>
#include <vector>

#include "display/gl.h"
#include "engine/math.h"

namespace display {

// Where a picture lies: a part of one layer of a texture. y 0 is its upper edge.
struct Spot {
  GLuint texture = 0;  // 0: there is no such picture
  float layer = 0;
  engine::Vec2 low{0}, high{0};  // shares of the layer
};

// Red, green, blue, alpha, the colours already multiplied by alpha; rows from the top.
struct Pixels {
  int width = 0, height = 0;
  std::vector<uint32_t> rows;
};

Texture NewTexture(int width, int height, int layers, const void* pixels);

// Many small pictures in one texture, so that they can be drawn together.
class Atlas {
 public:
  Atlas();
  Spot Add(const Pixels& pixels);  // pictures larger than half a layer get a texture of their own
  const Spot& White() const { return white_; }
  const Spot& Dot() const { return dot_; }  // white, soft towards its edge

  bool Full() const { return full_; }  // what was added since lies nowhere
  void Clear();

 private:
  Spot AddAlone(const Pixels& pixels);

  Texture texture_;
  std::vector<Texture> alone_;
  Spot white_, dot_;
  int x_ = 0, y_ = 0, row_ = 0, layer_ = 0;  // the next free place, and the height of its row
  bool full_ = false;
};

}  // namespace display
