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
  engine::Ref<engine::Image> curImage;
  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<engine::Animator> animator;
};
