/*
 * Takes over a camera's pose and projection once and answers from them what it shows. Shows goes
 * by layer and by the world an object's root belongs to, while Sees holds a sphere against the
 * four side planes.
 */
#include "display/view.h"

namespace display {

using engine::Vec3;
using engine::Vec4;

namespace {

const engine::Object& RootOf(const engine::Object& object) {
  const engine::Object* top = &object;
  while (const engine::Object* above = top->Parent().Get()) top = above;
  return *top;
}

// A root on the layer "Stage" is, with all below it, a world of its own.
const engine::Object* StageOf(const engine::Object& root) {
  static const int kStage = engine::LayerNumber("Stage");
  return root.Layer() == kStage ? &root : nullptr;
}

}  // namespace

View::View(const engine::Camera& camera)
    : matrix(camera.Projection() * camera.View()),
      eye(camera.object()->Position()),
      forward(camera.object()->Forward()),
      right(camera.object()->Right()),
      up(camera.object()->Up()),
      layers_(camera.Layers()),
      in_page_(RootOf(*camera.object()).GetPlacement() != nullptr),
      stage_(StageOf(RootOf(*camera.object()))),
      orthographic_(camera.Orthographic()) {
  // A point is in the picture while x and y lie between -w and w, so the last row plus or minus
  // row 0 or 1 gives a plane. Dividing by the normal's length makes the distances comparable with
  // a radius.
  const engine::Mat4 rows = glm::transpose(matrix);
  for (int i = 0; i < 4; ++i) {
    const Vec4 side = rows[3] + (i % 2 ? -1.f : 1.f) * rows[i / 2];
    sides_[i] = side / glm::length(Vec3(side));
  }
  // Half the height seen, for a perspective camera at one metre: 1080 pixels at 90 degrees give
  // 540 pixels per metre there, and PixelsPerMetre divides by the depth.
  const float half = orthographic_ ? camera.Size() : std::tan(glm::radians(camera.FieldOfView()) / 2);
  scale_ = static_cast<float>(camera.PixelHeight()) / 2 / std::max(half, 1e-4f);
}

bool View::Shows(const engine::Object& object) const {
  if (!(layers_ >> object.Layer() & 1)) return false;
  const engine::Object& root = RootOf(object);
  return (root.GetPlacement() != nullptr) == in_page_ && StageOf(root) == stage_;
}

bool View::LitBy(const engine::Object& light) const { return StageOf(RootOf(light)) == stage_; }

bool View::Sees(Vec3 center, float radius) const {
  for (const Vec4& side : sides_)
    if (glm::dot(Vec3(side), center) + side.w < -radius) return false;
  return true;
}

}  // namespace display
