#pragma once

#include "engine/component.h"

namespace engine {
class Animator;
class Image;
class SpriteRenderer;
}  // namespace engine

// Plays a sprite animation in a picture of the interface, once.
class UiFlourishAnim : public engine::Component {
 public:
  void OnCreate() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Image> cur_image_;
  engine::Ref<engine::SpriteRenderer> sprite_renderer_;
  engine::Ref<engine::Animator> animator_;
};
