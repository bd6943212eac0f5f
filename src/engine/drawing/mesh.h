#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math.h"

namespace engine {

// One coloured solid of a mesh, placed relative to its limb, or to the mesh when it belongs to none.
struct Shape {
  enum class Kind { Box, Cylinder, Ball, Cone, Wedge };
  enum class Pattern : uint8_t { None, Slabs, Cobbles, Boards, Tiles, Panels, Carpet, Sand, Grass, Snow };
  Kind kind = Kind::Box;
  Vec3 at{0};    // centre
  Vec3 size{1};  // full extents; a cylinder's or cone's axis is y, a wedge rises towards z
  Quat rotation = kNoTurn;
  Color color{};
  int slot = -1;   // palette slot of the renderer that replaces the colour; -1: none
  float glow = 0;  // share of the colour that shines by itself
  float alpha = 1;
  int limb = -1;                    // index in Limbs()
  Pattern pattern = Pattern::None;  // on faces that look up, laid out in metres of the scene
};

// A joint that animations turn, with the shapes and limbs hanging on it.
struct Limb {
  std::string name;
  Vec3 at{0};  // relative to its parent
  int parent = -1;
};

// A figure made of a few coloured solids.
class Mesh final : public AnyAsset {
 public:
  Mesh(std::string name, std::vector<Shape> shapes, std::vector<Limb> limbs = {});
  const std::vector<Shape>& Shapes() const { return shapes_; }
  const std::vector<Limb>& Limbs() const { return limbs_; }
  const Bounds& GetBounds() const { return bounds_; }  // with every limb at rest

 private:
  std::vector<Shape> shapes_;
  std::vector<Limb> limbs_;
  Bounds bounds_;
};

}  // namespace engine
