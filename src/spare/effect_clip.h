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

  engine::Ref<engine::Rect> rect_trans_;
  std::vector<engine::Asset<engine::Material>> material_list_;
  engine::Ref<engine::Object> canvas_;
  float half_width_ = 0, half_height_ = 0, canvas_scale_ = 1;
};
