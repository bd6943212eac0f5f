#pragma once

#include "display/lights.h"
#include "display/poses.h"
#include "display/solids.h"
#include "display/stock.h"

namespace display {

// All meshes that a camera sees, as two draw calls: what is solid, and what can be seen through.
class SolidBatch {
 public:
  SolidBatch();
  void Gather(const View& view, const Lights& lights, Stock& stock);
  int DrawShadows(const Program& program);
  int DrawSolid(const Program& program);
  int DrawFloors(const Program& program);
  int DrawClear(const Program& program);
  void EndFrame() {
    poses_.EndFrame();
    solids_.EndFrame();
  }

  // Heights between which most things are.
  float Low() const { return low_; }
  float High() const { return high_; }

 private:
  // What the shader knows of one drawn mesh: five texels.
  struct Thing {
    uint32_t limbs = 0;  // its first matrix
    uint32_t color = 0xffffffff, glow = 0;
    uint32_t look = 0;         // suns that light it in the lowest bits, then kGreyThing …
    uint32_t picture[2] = {};  // corners in the atlas, four times 16 bits
    uint32_t layer = 0, spare = 0;
    uint32_t palette[12] = {};
  };
  struct Later {
    float depth;  // metres in front of the camera
    uint32_t thing;
    const Solids::Part* part;
  };

  bool Reaches(const View& view, const engine::Object& object, const Solids::Solid& solid);
  void Add(const engine::Object& object, const Solids::Solid& solid, const View& view);
  void AddLaterParts();
  void Upload();
  void AddLimbs(const engine::Object& object, const engine::Mat4& matrix, const Solids::Solid& solid);
  void AddMatrix(const engine::Mat4& matrix);
  void AddPart(const Solids::Part& part, uint32_t thing);
  static void SetPalette(Thing& thing, const std::vector<engine::Color>& colors);
  static void SetMaterial(Thing& thing, const engine::Material& material, Stock& stock);
  int Draw(const Program& program, size_t from, size_t to);

  Solids solids_;
  Poses poses_;
  VertexArray array_;
  Buffer index_buffer_;
  Texels thing_buffer_, limb_buffer_;

  std::vector<Thing> things_;
  std::vector<engine::Vec4> limbs_;   // three rows a matrix
  std::vector<engine::Mat4> joints_;  // of the figure that is being added
  std::vector<uint32_t> indices_;
  std::vector<Later> floors_, flat_, clear_;
  // Where the indices of each kind end: those of plain solids, of all that throw shadows, and of all solid ones.
  size_t plain_ = 0, casts_ = 0, solid_ = 0;
  float low_ = 0, high_ = 0;
};

}  // namespace display
