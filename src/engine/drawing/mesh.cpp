/*
 * Works out the mesh's bounds once, at construction, from the box around each shape in its rest
 * position.
 */
#include "engine/drawing/mesh.h"

namespace engine {

Mesh::Mesh(std::string name, std::vector<Shape> shapes, std::vector<Limb> limbs)
    : AnyAsset(std::move(name)), shapes_(std::move(shapes)), limbs_(std::move(limbs)) {
  bool first = true;
  for (const Shape& shape : shapes_) {
    Vec3 at = shape.at;
    // Limb positions are relative to their parents, so they add up along the chain; it must end in
    // a parent of -1.
    for (int limb = shape.limb; limb >= 0; limb = limbs_[limb].parent) at += limbs_[limb].at;
    const glm::mat3 turn = glm::mat3_cast(shape.rotation);
    Vec3 half(0);
    // Sums the reach of each turned edge: a unit box turned 45 degrees about y reaches about 0.707
    // along x.
    for (int axis = 0; axis < 3; ++axis) half += glm::abs(turn[axis] * shape.size[axis]) * 0.5f;
    const Bounds box{at - half, at + half};
    // The first box replaces the default bounds, which would otherwise count as part of the mesh.
    first ? bounds_ = box : (bounds_.Add(box), bounds_);
    first = false;
  }
}

}  // namespace engine
