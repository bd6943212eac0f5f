#pragma once

#include <vector>

#include "engine/assets/asset.h"
#include "engine/component.h"

namespace engine {
class Material;
class Rect;
}  // namespace engine

// Keeps the particles of an effect inside a rectangle of the interface.
class EffectClip : public engine::Component {
 public:
  void SetInit(engine::Ref<engine::Rect> rectTrans, engine::Ref<engine::Object> canvasTf);  // right after the copy
  void OnStart() override;

 private:
  void CollectMaterials();

  engine::Ref<engine::Rect> m_rectTrans;
  std::vector<engine::Asset<engine::Material>> m_materialList;
  engine::Ref<engine::Object> m_canvas;
  float m_halfWidth = 0, m_halfHeight = 0, m_canvasScale = 1;
};
