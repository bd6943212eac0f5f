#include <cmath>

#include "engine/assets/template_reader.h"
#include "engine/drawing/rendering.h"
#include "engine/motion/animator.h"
#include "engine/sound/audio_clip.h"
#include "engine/ui.h"
#include "frame/effects/effect_auto_kill.h"
#include "frame/object_pool_manager.h"
#include "player/global_data_manater.h"
#include "spare/effect_clip.h"
#include "spare/effect_play_animation.h"
#include "spare/special_effect_adaptation.h"
#include "tests/frame/frame_test.h"
#include "ui/main_screen/effect_management.h"
#include "ui/main_screen/money_counters.h"
#include "ui/main_screen/service_up_manage.h"

namespace {

using engine::ParticleSystem;

class Effects : public FrameTest {
 protected:
  // A template whose first child holds particles of about a second.
  static Ref<Object> Effect(const std::string& name) {
    const Ref<Object> effect = engine::NewTemplateObject(name);
    engine::NewTemplateObject("Particles", effect)->Add<ParticleSystem>();
    return effect;
  }
  static std::string Shown(Ref<Object> canvas) {
    std::string names;
    for (Ref<Object> effect : canvas->Children())
      if (effect->Active()) names += effect->Name().substr(0, effect->Name().find('(')) + " ";
    return names;
  }
};

}  // namespace

TEST_F(Effects, ARewardFliesLandsAndReturnsToItsPool) {
  const Ref<Object> controller = engine::NewObject("ServiceUpManage");
  controller->Add<ServiceUpManage>();
  controller->Add<MoneyCounters>();
  const Ref<Object> canvas = engine::NewObject("Canvas"), flight = engine::NewTemplateObject("EffectInit");
  flight->Add<EffectManagement>();
  ObjectPoolManager::Instance().Init(flight, 1, "1");
  GlobalDataManater& player = GlobalDataManater::Instance();
  player.m_diamondNum = 100;

  const EffectManagement::Effects parts{Effect("start"), Effect("move"), Effect("end")};
  for (int round = 0; round < 2; ++round) {
    SCOPED_TRACE(round);
    player.TempDiamond = 5;
    const Ref<EffectManagement> reward =
        ObjectPoolManager::Instance().GetObject("EffectInit1")->Get<EffectManagement>();
    reward->effectType = 1;
    reward->GameEffectInit(parts, canvas, {200, 0, 0}, {100, 0, 0});
    EXPECT_EQ(Shown(canvas), "start ");
    Step(0.5f);
    EXPECT_EQ(Shown(canvas), "start move ");
    EXPECT_EQ(player.m_diamondNum, 100 + 5 * round);
    Step(0.7f);
    EXPECT_EQ(Shown(canvas), "start end ");
    EXPECT_EQ(player.m_diamondNum, 105 + 5 * round);
    EXPECT_EQ(canvas->Child(2)->Position(), engine::Vec3(200, 0, 0));
    Step(3);
    EXPECT_EQ(Shown(canvas), "");
    EXPECT_FALSE(reward->object()->Active());
    if (round == 0) ObjectPoolManager::Instance().GetObject("EffectInit1");  // so that the used one is next
  }
  EXPECT_EQ(canvas->ChildCount(), 3);
}

TEST_F(Effects, NarrowScreensShrinkParticles) {
  engine::Screen::SetSize(720, 1600);
  const Ref<Object> page = engine::NewObject("Page");
  const Ref<Object> first = engine::NewObject("First", page);
  first->Add<ParticleSystem>();
  first->SetLocalScale({2, 2, 2});
  page->Add<SpecialEffectAdaptation>();
  const Ref<Object> later = Instantiate(first, page);
  later->SetLocalScale({1, 1, 1});
  engine::NewObject("Last", page);
  EXPECT_NEAR(first->LocalScale().x, 1.6f, 0.001f);
}

TEST_F(Effects, ClippedParticlesKnowTheirRectangle) {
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
  EXPECT_EQ(particles->GetMaterial()->GetVector("_Area"), engine::Vec4(-50, -50, 150, 50));
}

TEST_F(Effects, PaddlingSplashesInEachRoundWhoeverElseStops) {
  const auto paddling =
      engine::ReadAnimation(R"(<animation><state name="xishui" length="1"/></animation>)", "paddle.xml");
  const auto paddle = [&] {
    const Ref<Object> guest = engine::NewObject("Guest");
    Instantiate(Effect("EFF_xishui"), guest)->SetName("EFF_xishui");
    guest->Add<engine::Animator>()->SetController(paddling);
    guest->Add<EffectPlayAnimation>();
    return guest;
  };
  const Ref<Object> first = paddle(), second = paddle();
  Step(0.5f);
  Destroy(first);
  Step(4);
  EXPECT_TRUE(second->GetInChildren<ParticleSystem>()->Playing());
}

TEST_F(Effects, ADelaySetAfterTheCopyCounts) {
  const Ref<Object> effect = engine::NewObject("Effect");
  effect->Add<EffectAutoKill>()->killDelay = 0.5f;
  Step(0.4f);
  EXPECT_TRUE(effect);
  Step(0.3f);
  EXPECT_FALSE(effect);
}

TEST_F(Effects, AShadowLiesOnTheGroundWhereTheLightThrowsIt) {
  const std::string tree = R"(<node name="Root">
      <node name="Light"/><model name="Plane"/><node name="Statue" pos="5,1,3"/>
      <node name="Shadow"><MobileShadow root="/Statue" plane="/Plane" direction="/Light" offset="10" size="2"
        drawingMaterial="silhouette"/></node>
    </node>)";
  const Asset<engine::Material> silhouette = std::make_shared<engine::Material>("silhouette");
  engine::ShareAsset(silhouette);
  const Asset<Template> original = engine::ReadTemplate(tree, "Shadow.xml");
  const Ref<Object> root = Instantiate(original->Root()), plane = root->Find("Plane");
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
