#pragma once

#include <vector>

#include "engine/drawing/material.h"
#include "engine/drawing/mesh.h"
#include "engine/listed.h"

namespace engine {

class MeshRenderer final : public Listed<MeshRenderer> {
 public:
  void Fields(engine::Fields& f) override;

  const Asset<Mesh>& GetMesh() const { return mesh_; }
  void SetMesh(Asset<Mesh> mesh) { mesh_ = std::move(mesh); }
  const std::vector<Color>& Colors() const { return colors_; }  // palette slots $0, $1 ...
  void SetColors(std::vector<Color> colors) { colors_ = std::move(colors); }

  // Never empty: a renderer without materials of its own has the standard one.
  std::vector<Asset<Material>> Materials() const;
  const std::vector<Asset<Material>>& GivenMaterials() const { return materials_; }  // empty: the standard one
  void SetMaterials(std::vector<Asset<Material>> materials);
  // Copies that only this renderer uses, made at the first call.
  const std::vector<Asset<Material>>& OwnMaterials();

  Bounds LocalBounds() const;
  Bounds WorldBounds() const;  // around the turned box; a point at the object when there is no mesh

 private:
  Asset<Mesh> mesh_;
  std::vector<Color> colors_;
  std::vector<Asset<Material>> materials_;
  bool own_materials_ = false;
};

}  // namespace engine
