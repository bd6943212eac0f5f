/*
 * Builds each mesh once into triangles and keeps them for later frames. Find sorts a mesh's shapes
 * by kind, and large meshes also by place, and has SolidBuilder append their corners to one list
 * that all meshes share; each part keeps the numbers of its corners there. Bind sends that list to
 * the graphics card if it has grown. When the list is too full, new meshes stay without parts
 * until EndFrame empties everything, and the next frame builds what it needs anew.
 */
#include "display/solids.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "display/quads.h"

namespace display {

using engine::Shape;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kCell = 12;  // metres; larger meshes are parted, so that what is out of sight can be left out
constexpr size_t kMostCorners = (1u << Solids::kCornerBits) - 200000;  // leaves room for the largest mesh
constexpr float kDarkest = 0.8f;                                       // light at the foot of upright faces
constexpr float kSheet = 0.07f;                                        // thinner ones throw no shadow
constexpr Vec2 kMiddle{0.5f};                                          // of a face: no edge near

// The step through uint8_t keeps a negative number from filling the higher bytes: -1 becomes -127,
// stored as 129.
uint32_t SignedByte(float part) { return static_cast<uint8_t>(static_cast<int8_t>(std::lround(part * 127))); }
uint32_t Byte(float part) { return static_cast<uint32_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255)); }
uint32_t Half(float part) { return static_cast<uint32_t>(std::lround(std::clamp(part, 0.f, 1.f) * 65535)); }

Solids::Kind KindOf(const Shape& shape) {
  if (shape.alpha < 1) return Solids::Kind::Clear;
  // This goes before the pattern: a floor of 30 by 0.2 by 40 metres is Flat even with a pattern,
  // while one of 5 by 0.2 by 5 is Floor and throws a shadow.
  const bool plain = std::min(shape.size.x, shape.size.z) > 25 && shape.size.y < 1.5f;  // nothing lies below it
  if (plain || shape.size.y < kSheet || shape.glow > 0.5f) return Solids::Kind::Flat;
  return shape.pattern == Shape::Pattern::None ? Solids::Kind::Casts : Solids::Kind::Floor;
}

// Corners around a round shape; few for small ones.
int SidesFor(const Shape& shape) {
  const float wide = std::max(shape.size.x, shape.size.z);
  return wide < 0.2f ? 8 : wide < 0.8f ? 12 : wide < 4 ? 20 : 36;
}

}  // namespace

// Turns one shape after the other into corners and triangles. Points are shares of the shape's size, from its centre.
class SolidBuilder {
 public:
  // All the work happens here, so a temporary builder is enough to append a shape.
  SolidBuilder(std::vector<Solids::Corner>& corners, std::vector<uint32_t>& triangles, const Shape& shape)
      : corners_(corners), triangles_(triangles), shape_(shape) {
    switch (shape.kind) {
      case Shape::Kind::Box:
        Box();
        break;
      case Shape::Kind::Wedge:
        Wedge();
        break;
      case Shape::Kind::Ball:
        Ball();
        break;
      case Shape::Kind::Cylinder:
        Round(1);
        break;
      case Shape::Kind::Cone:
        Round(0);
        break;
    }
  }

 private:
  uint32_t Corner(Vec3 at, Vec3 normal, Vec2 face) {
    const Vec3 turned = shape_.rotation * (at * shape_.size);
    // Normals are divided by the size, not multiplied, to stay upright on stretched shapes. The
    // lower limit avoids dividing by zero for a shape without thickness.
    const Vec3 way = glm::normalize(shape_.rotation * (normal / glm::max(shape_.size, Vec3(1e-4f))));
    // Upright faces darken towards the foot: 0.8 at the bottom, 0.9 halfway, 1 at the top. The
    // more a face looks up or down, the less of this it gets.
    const float shade = glm::mix(1.f, glm::mix(kDarkest, 1.f, at.y + 0.5f), 1 - std::abs(way.y));
    corners_.push_back({shape_.at + turned,
                        SignedByte(way.x) | SignedByte(way.y) << 8 | SignedByte(way.z) << 16 |
                            static_cast<uint32_t>(shape_.limb + 1) << 24,
                        ToBytes({shape_.color.r, shape_.color.g, shape_.color.b, shape_.alpha}),
                        (shape_.slot < 0 ? 255u : static_cast<uint32_t>(shape_.slot)) | Byte(shape_.glow) << 8 |
                            Byte(shade) << 16 | (way.y > 0.7f ? static_cast<uint32_t>(shape_.pattern) : 0u) << 24,
                        Half(face.x) | Half(face.y) << 16});
    return static_cast<uint32_t>(corners_.size() - 1);
  }

  // A flat face, its corners clockwise as seen from outside.
  void Face(std::initializer_list<Vec3> places) {
    const Vec3* at = places.begin();
    // The first three corners give the normal, so they must not lie on one line. Their order also
    // decides which side is seen.
    const Vec3 normal = glm::cross(at[1] - at[0], at[2] - at[0]);
    static constexpr Vec2 kFace[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    const auto first = static_cast<uint32_t>(corners_.size());
    for (uint32_t i = 0; i < places.size(); ++i) {
      // Only four-cornered faces get real shares, for the light line along their edges; on
      // triangles every corner is in the middle, so none appears.
      Corner(at[i], normal, places.size() == 4 ? kFace[i] : kMiddle);
      if (i >= 2) triangles_.insert(triangles_.end(), {first, first + i - 1, first + i});
    }
  }

  void Box() {
    constexpr float h = 0.5f;
    // The top has to come first, as thin sheets end right after it.
    Face({{-h, h, -h}, {-h, h, h}, {h, h, h}, {h, h, -h}});
    // Paint on a floor has no sides: seen from afar they would be dots.
    if (shape_.size.y < kSheet && std::min(shape_.size.x, shape_.size.z) > 1 && shape_.limb < 0) return;
    Face({{-h, -h, -h}, {-h, h, -h}, {h, h, -h}, {h, -h, -h}});
    Face({{h, -h, h}, {h, h, h}, {-h, h, h}, {-h, -h, h}});
    Face({{-h, -h, h}, {-h, h, h}, {-h, h, -h}, {-h, -h, -h}});
    Face({{h, -h, -h}, {h, h, -h}, {h, h, h}, {h, -h, h}});
    Face({{-h, -h, h}, {-h, -h, -h}, {h, -h, -h}, {h, -h, h}});
  }

  void Wedge() {
    constexpr float h = 0.5f;
    Face({{-h, -h, -h}, {-h, h, h}, {h, h, h}, {h, -h, -h}});
    Face({{h, -h, h}, {h, h, h}, {-h, h, h}, {-h, -h, h}});
    Face({{-h, -h, h}, {-h, h, h}, {-h, -h, -h}});
    Face({{h, -h, -h}, {h, h, h}, {h, -h, h}});
    Face({{-h, -h, h}, {-h, -h, -h}, {h, -h, -h}, {h, -h, h}});
  }

  // `top`: share of the width that is left there.
  void Round(float top) {
    const int sides = SidesFor(shape_);
    const auto around = [&](int i) {
      const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(sides);
      return Vec3(std::sin(angle), 0, std::cos(angle)) * 0.5f;
    };
    // The first column is repeated at the end, so the triangles needn't wrap around: each column
    // adds a low and a high corner, and low + 2 and low + 3 are the next column's.
    for (int i = 0; i <= sides; ++i) {
      // A cone is half as wide from its axis as it is high, so its normal rises by 0.5 for each 1
      // outwards; a cylinder's stays level.
      const Vec3 out = around(i), normal = out * 2.f + Vec3(0, 0.5f * (1 - top), 0);
      const uint32_t low = Corner(out - Vec3(0, 0.5f, 0), normal, {0.5f, 0});
      Corner(out * top + Vec3(0, 0.5f, 0), normal, {0.5f, 1});
      if (i < sides) triangles_.insert(triangles_.end(), {low, low + 2, low + 3, low, low + 3, low + 1});
    }
    Cap(sides, around, -0.5f);
    if (top > 0) Cap(sides, around, 0.5f);
  }

  template <class Around>
  void Cap(int sides, Around around, float y) {
    const auto first = static_cast<uint32_t>(corners_.size());
    for (int i = 0; i < sides; ++i) {
      const auto at = static_cast<uint32_t>(i);
      // The lower cap runs the other way round, so that it too is clockwise from outside. Caps
      // have the full width, which suits a `top` of 1 but nothing between 0 and 1.
      Corner(around(y > 0 ? i : -i) + Vec3(0, y, 0), {0, y, 0}, kMiddle);
      if (i >= 2) triangles_.insert(triangles_.end(), {first, first + at - 1, first + at});
    }
  }

  void Ball() {
    // Balls get fewer sides than cylinders: 20 become 14, with 7 rings.
    const int sides = SidesFor(shape_) * 7 / 10, rings = sides / 2;
    for (int ring = 0; ring <= rings; ++ring) {
      const float down = glm::pi<float>() * static_cast<float>(ring) / static_cast<float>(rings);
      for (int i = 0; i <= sides; ++i) {
        const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(sides);
        const Vec3 out(std::sin(down) * std::sin(angle), std::cos(down), std::sin(down) * std::cos(angle));
        const uint32_t here = Corner(out * 0.5f, out, kMiddle), below = here + static_cast<uint32_t>(sides) + 1;
        if (ring == rings || i == sides) continue;
        // At the poles a whole ring is one point, so one triangle of each pair would have no area
        // and is left out.
        if (ring > 0) triangles_.insert(triangles_.end(), {here, below + 1, here + 1});
        if (ring < rings - 1) triangles_.insert(triangles_.end(), {here, below, below + 1});
      }
    }
  }

  std::vector<Solids::Corner>& corners_;
  std::vector<uint32_t>& triangles_;
  const Shape& shape_;
};

Solids::Solids() : buffer_(GL_RGBA32UI) {}

const Solids::Solid& Solids::Find(const engine::Asset<engine::Mesh>& mesh) {
  std::unique_ptr<Solid>& known = known_[mesh.Get()];
  if (known) return *known;
  known = std::make_unique<Solid>();
  known->mesh = mesh;
  const engine::Bounds& bounds = mesh->GetBounds();
  known->center = bounds.Center();
  known->radius = glm::length(bounds.Size()) / 2;
  for (const engine::Limb& limb : mesh->Limbs()) {
    // A name that isn't in the list gives the number behind its last one.
    const auto joint = std::find(std::begin(kJointNames), std::end(kJointNames), limb.name);
    known->limbs.push_back({static_cast<Joint>(joint - std::begin(kJointNames)), limb.parent, limb.at});
  }

  const bool large = known->limbs.empty() && known->radius > 2 * kCell;
  std::map<std::array<int, 3>, std::vector<const Shape*>> cells;
  for (const Shape& shape : mesh->Shapes()) {
    // Rounding down keeps cells equal in size on both sides of zero: x = 30 and z = -5 fall into
    // cell 2, -1. Height doesn't count. Meshes with limbs are never parted by place, since their
    // shapes move.
    const Vec3 cell = large ? glm::floor(shape.at / kCell) : Vec3(0);
    cells[{static_cast<int>(KindOf(shape)), static_cast<int>(cell.x), static_cast<int>(cell.z)}].push_back(&shape);
  }
  // Tested before building, so one mesh may go past the mark into the room kept for it. If full,
  // the mesh is remembered without parts and isn't drawn in this frame.
  full_ = corners_.size() > kMostCorners;
  if (full_) return *known;
  for (const auto& [cell, shapes] : cells) {
    Part& part = known->parts.emplace_back();
    part.kind = static_cast<Kind>(cell[0]);
    const size_t first = corners_.size();
    for (const Shape* shape : shapes) SolidBuilder(corners_, part.corners, *shape);
    // Measured from the finished corners, because shapes may reach beyond their cell. It starts at
    // a real corner, so that the origin isn't taken in.
    engine::Bounds around{corners_[first].at, corners_[first].at};
    for (size_t i = first; i < corners_.size(); ++i) around.Add({corners_[i].at, corners_[i].at});
    part.center = around.Center();
    part.radius = glm::length(around.Size()) / 2;
  }
  changed_ = true;
  return *known;
}

void Solids::EndFrame() {
  // Has to wait until all cameras are drawn, as gathered lists point to the parts and indices name
  // the corners that go away here.
  if (!std::exchange(full_, false)) return;
  known_.clear();
  corners_.clear();
}

void Solids::Bind(int unit) {
  // However many meshes were added since the last call, the whole list is sent once.
  if (std::exchange(changed_, false)) buffer_.Fill(corners_);
  buffer_.Bind(unit);
}

}  // namespace display
