/*
 * Holds what a mesh is drawn with and works out its box in the world. Materials start out shared,
 * and OwnMaterials swaps them for private copies once, until SetMaterials hands in new ones.
 */
#include "engine/drawing/mesh_renderer.h"

#include "engine/fields.h"

namespace engine {

ENGINE_COMPONENT(MeshRenderer);

namespace {

const Asset<Material>& StandardMaterial() {
  // Shared by all renderers without materials, and never destroyed.
  static const auto& material = *new Asset<Material>(std::make_shared<Material>("Standard"));
  return material;
}

}  // namespace

void MeshRenderer::Fields(engine::Fields& f) {
  f("mesh", mesh_);
  f("colors", colors_);
  f("materials", materials_);
}

std::vector<Asset<Material>> MeshRenderer::Materials() const {
  if (materials_.empty()) return {StandardMaterial()};
  return materials_;
}

void MeshRenderer::SetMaterials(std::vector<Asset<Material>> materials) {
  materials_ = std::move(materials);
  // The new materials may be shared with others, so the next OwnMaterials has to copy again.
  own_materials_ = false;
}

const std::vector<Asset<Material>>& MeshRenderer::OwnMaterials() {
  if (own_materials_) return materials_;
  // Going through Materials brings in the standard one when the list is empty, so that a copy is
  // changed and not the shared one. Empty entries stay empty.
  materials_ = Materials();
  for (auto& material : materials_)
    if (material) material = material->Copy();
  own_materials_ = true;
  return materials_;
}

Bounds MeshRenderer::LocalBounds() const { return mesh_ ? mesh_->GetBounds() : Bounds(); }

Bounds MeshRenderer::WorldBounds() const {
  const Bounds local = LocalBounds();
  const Mat4 matrix = object()->Matrix();
  const Vec3 center = matrix * Vec4(local.Center(), 1);
  Vec3 half(0);
  // Each matrix column carries rotation and scale, so a unit cube on an object scaled by 2 reaches
  // 1 from its centre.
  for (int axis = 0; axis < 3; ++axis) half += glm::abs(Vec3(matrix[axis]) * local.Size()[axis]) * 0.5f;
  return {center - half, center + half};
}

}  // namespace engine
