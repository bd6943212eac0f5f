#pragma once

#include <array>
#include <span>
#include <vector>

#include "display/atlas.h"
#include "engine/ui/area.h"

namespace display {

// How a picture meets what is behind it.
enum Look : uint32_t {
  kPlain = 0,
  kGrey = 1,    // without its colours
  kShape = 2,   // its outline filled with one colour
  kShines = 4,  // adds its light
};

// Flat pieces of pictures, gathered in the order of drawing and drawn with as few calls as there are textures in a row.
class Quads {
 public:
  struct Corner {
    engine::Vec3 at;
    engine::Vec2 spot;  // in the texture
    float layer;
    uint32_t color;
    uint32_t look;
  };

  explicit Quads(const char* fragment = nullptr);  // shader text; null: the usual one

  // A picture on a parallelogram, whose lower left corner is `at`.
  static std::array<Corner, 4> Corners(const Spot& spot, engine::Vec3 at, engine::Vec3 right, engine::Vec3 up,
                                       engine::Color color, uint32_t look = kPlain);
  void Add(const Spot& spot, engine::Vec3 at, engine::Vec3 right, engine::Vec3 up, engine::Color color,
           uint32_t look = kPlain) {
    Add(spot.texture, Corners(spot, at, right, up, color, look));
  }
  // Any convex shape, corner by corner.
  void Add(GLuint texture, std::span<const Corner> corners);

  // Everything gathered so far, on the present framebuffer. `matrix` leads from the corners' space to -1 ... 1.
  int Draw(const engine::Mat4& matrix);  // returns the number of draw calls
  bool Empty() const { return indices_.empty(); }

 private:
  struct Run {
    GLuint texture;
    size_t end;  // behind its last index
  };

  Program program_;
  VertexArray array_;
  Buffer corner_buffer_, index_buffer_;
  std::vector<Corner> corners_;
  std::vector<uint32_t> indices_;
  std::vector<Run> runs_;
};

uint32_t ToBytes(engine::Color color);  // red in the lowest byte

}  // namespace display
