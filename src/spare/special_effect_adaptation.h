#pragma once

#include <vector>

#include "engine/component.h"

// Shrinks the particle effects below it on screens narrower than the design's.
class SpecialEffectAdaptation : public engine::Component {
 public:
  static constexpr float DESIGN_WIDTH = 1080;
  static constexpr float DESIGN_HIGHT = 1920;

  void OnCreate() override;
  void OnChildrenChanged() override;

 private:
  struct ScaleData {
    engine::Ref<engine::Object> transform;
    engine::Vec3 beginScale;
  };
  void Adapt();

  std::vector<ScaleData> scale_data_;
};
