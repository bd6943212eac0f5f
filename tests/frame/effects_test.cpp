/*
 * Checks that an effect obeys a delay set after its component was added: with 0.5 it lives at 0.4
 * and is gone by 0.7.
 */
#include "frame/effects/effect_auto_kill.h"
#include "tests/frame/frame_test.h"

using Effects = FrameTest;

TEST_F(Effects, ADelaySetAfterTheCopyCounts) {
  const Ref<Object> effect = engine::NewObject("Effect");
  effect->Add<EffectAutoKill>()->killDelay = 0.5f;
  Step(0.4f);
  EXPECT_TRUE(effect);
  Step(0.3f);
  EXPECT_FALSE(effect);
}
