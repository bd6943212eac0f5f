/*
 * Checks the components that fit, clip, start and place visual effects in small scenes built for
 * each test. A test adds the component under test once the objects it works on exist, runs frames
 * with Step where the effect needs them, and reads the result from the scale, material, particles
 * or position. The shadow test instead builds its scene from a template and turns the light
 * between frames.
 */
#include <cmath>

#include "engine/assets/template_reader.h"
#include "engine/drawing/rendering.h"
#include "engine/motion/animator.h"
#include "engine/ui.h"
#include "spare/effect_clip.h"
#include "spare/effect_play_animation.h"
#include "spare/special_effect_adaptation.h"
#include "tests/frame/frame_test.h"

using engine::ParticleSystem;
using SpareEffects = FrameTest;

TEST_F(SpareEffects, NarrowScreensShrinkParticles) {
  engine::Screen::SetSize(720, 1600);
  const Ref<Object> page = engine::NewObject("Page");
  const Ref<Object> first = engine::NewObject("First", page);
  first->Add<ParticleSystem>();
  first->SetLocalScale({2, 2, 2});
  page->Add<SpecialEffectAdaptation>();
  const Ref<Object> later = Instantiate(first, page);
  later->SetLocalScale({1, 1, 1});
  engine::NewObject("Last", page);
  // A factor of 0.8 makes 1.6 of 2. The objects added after the component must not make it shrink
  // a second time.
  EXPECT_NEAR(first->LocalScale().x, 1.6f, 0.001f);
}

TEST_F(SpareEffects, ClippedParticlesKnowTheirRectangle) {
  engine::NewObject("Canvas")->Add<engine::Canvas>();
  const Ref<Object> list = engine::NewObject("List", Find("Canvas"));
  const Ref<engine::Rect> rect = list->Add<engine::Rect>();
  rect->SetSize({200, 100});
  rect->SetAnchoredPosition({50, 0});
  const Ref<Object> effect = engine::NewObject("Effect", list);
  const Ref<ParticleSystem> particles = engine::NewObject("Particles", effect)->Add<ParticleSystem>();
  effect->Add<EffectClip>()->SetInit(rect, Find("Canvas"));
  Step(0.05f);
  ASSERT_TRUE(particles->GetMaterial());
  // The rectangle is 200 by 100 around (50, 0), so x runs from -50 to 150 and y from -50 to 50.
  // The vector holds both lower bounds, then both upper ones.
  EXPECT_EQ(particles->GetMaterial()->GetVector("_Area"), engine::Vec4(-50, -50, 150, 50));
}

TEST_F(SpareEffects, PaddlingSplashesInEachRoundWhoeverElseStops) {
  const auto paddling =
      engine::ReadAnimation(R"(<animation><state name="xishui" length="1"/></animation>)", "paddle.xml");
  const auto paddle = [&] {
    const Ref<Object> guest = engine::NewObject("Guest");
    engine::NewObject("Particles", engine::NewObject("EFF_xishui", guest))->Add<ParticleSystem>();
    guest->Add<engine::Animator>()->SetController(paddling);
    guest->Add<EffectPlayAnimation>();
    return guest;
  };
  const Ref<Object> first = paddle(), second = paddle();
  // Stops the first guest in the middle of its one-second round. The second must still splash
  // after several more.
  Step(0.5f);
  Destroy(first);
  Step(4);
  EXPECT_TRUE(second->GetInChildren<ParticleSystem>()->Playing());
}

TEST_F(SpareEffects, AShadowLiesOnTheGroundWhereTheLightThrowsIt) {
  const std::string tree = R"(<node name="Root">
      <node name="Light"/><model name="Plane"/><node name="Statue" pos="5,1,3"/>
      <node name="Shadow"><MobileShadow root="/Statue" plane="/Plane" direction="/Light" offset="10" size="2"/></node>
    </node>)";
  const Asset<Template> original = engine::ReadTemplate(tree, "Shadow.xml");
  const Ref<Object> root = Instantiate(original->Root()), plane = root->Find("Plane");
  // The light is given in degrees. At 45 the statue's height of 1 moves the shadow by 1, from z 3
  // to 4, and stretches its length from 4 to 4 / sin 45, about 5.66. A turn of 90 sends the same
  // shift along x, from 5 to 6.
  struct Case {
    const char* name;
    engine::Vec3 light, place, scale;
  };
  for (const Case& c : {Case{"from above", {90, 0, 0}, {5, 0.01f, 3}, {4, 4, 1}},
                        Case{"from behind", {45, 0, 0}, {5, 0.01f, 4}, {4, 4 * std::sqrt(2.0f), 1}},
                        Case{"from the left", {45, 90, 0}, {6, 0.01f, 3}, {4, 4 * std::sqrt(2.0f), 1}}}) {
    SCOPED_TRACE(c.name);
    root->Find("Light")->SetEuler(c.light);
    Step(0.05f);
    EXPECT_LT(glm::distance(plane->Position(), c.place), 0.001f) << plane->Position().x << " " << plane->Position().z;
    EXPECT_LT(glm::distance(plane->LocalScale(), c.scale), 0.001f);
  }
}
