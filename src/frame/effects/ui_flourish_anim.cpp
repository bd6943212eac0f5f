/*
 * Copies the sprite renderer's current sprite into the interface image every frame, and destroys
 * the object once the animator has finished its first pass.
 */
#include "frame/effects/ui_flourish_anim.h"

#include "engine/drawing/rendering.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/world.h"

ENGINE_COMPONENT(UiFlourishAnim);

void UiFlourishAnim::OnCreate() {
  cur_image_ = Get<engine::Image>();
  sprite_renderer_ = Get<engine::SpriteRenderer>();
  animator_ = Get<engine::Animator>();
}

void UiFlourishAnim::OnFrame() {
  cur_image_->SetSprite(sprite_renderer_->GetSprite());
  if (animator_->NormalizedTime() >= 1) engine::Destroy(object());
}
