#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Image;
}

// The overlay itself: after a moment without any sign, a ring of dots turns; a lost answer hides it by and by.
class LoadingHub : public engine::Component {
 public:
  static constexpr float ShowMaxTime = 20;  // unscaled seconds with dots
  static constexpr float RotSpeed = 0.1f;   // unscaled seconds a step of the ring

  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;

 private:
  void ShowDots(bool show);
  void TurnRing();

  std::vector<engine::Ref<engine::Image>> loading_images_;
  float show_delay_cnt_ = 0, show_time_cnt_ = 0, rot_time_cnt_ = 0;
  bool show_image_ = false;
};
