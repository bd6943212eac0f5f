#include "frame/effects/ui_flourish_anim.h"

#include "engine/drawing/rendering.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/world.h"

ENGINE_COMPONENT(UiFlourishAnim);

void UiFlourishAnim::OnCreate() {
  curImage = Get<engine::Image>();
  spriteRenderer = Get<engine::SpriteRenderer>();
  animator = Get<engine::Animator>();
}

void UiFlourishAnim::OnFrame() {
  curImage->SetSprite(spriteRenderer->GetSprite());
  if (animator->NormalizedTime() >= 1) engine::Destroy(object());
}
