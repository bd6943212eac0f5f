#pragma once

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "display/gl.h"
#include "display/poses.h"
#include "engine/drawing/mesh.h"

namespace display {

// Meshes as triangles. All lie in one buffer, so that everything solid in a scene is drawn at once: the high bits of an
// index name the thing that is drawn, the low ones the corner.
class Solids {
 public:
  static constexpr int kCornerBits = 19;
  static constexpr uint32_t kMostThings = 1u << (32 - kCornerBits);

  enum class Kind {
    Casts,  // throws shadows
    Floor,  // does so, and bears a pattern
    Flat,   // lies on the ground, or is the ground
    Clear,  // can be seen through
  };

  // Shapes that lie near each other.
  struct Part {
    Kind kind = Kind::Casts;
    engine::Vec3 center{0};
    float radius = 0;
    std::vector<uint32_t> corners;  // three a triangle
  };
  struct Limb {
    Joint joint;  // Count: none that moves
    int parent;
    engine::Vec3 at;
  };
  struct Solid {
    engine::Asset<engine::Mesh> mesh;  // kept, so that its address stays its own
    std::vector<Part> parts;
    std::vector<Limb> limbs;
    float radius = 0;  // around its centre
    engine::Vec3 center{0};
  };

  Solids();
  const Solid& Find(const engine::Asset<engine::Mesh>& mesh);
  void Bind(int unit);  // the corners, for the vertex shader
  void EndFrame();      // makes room when there was none left

 private:
  // Two texels.
  struct Corner {
    engine::Vec3 at;
    uint32_t normal;  // three signed bytes, then the limb + 1
    uint32_t color;
    uint32_t slot;  // byte 0: palette slot, 255 none; byte 1: glow; byte 2: shade; byte 3: pattern
    uint32_t face;  // place on the face, two times 16 bits
    uint32_t spare = 0;
  };
  friend class SolidBuilder;

  std::unordered_map<const engine::Mesh*, std::unique_ptr<Solid>> known_;
  std::vector<Corner> corners_;
  bool changed_ = false, full_ = false;
  Texels buffer_;
};

}  // namespace display
