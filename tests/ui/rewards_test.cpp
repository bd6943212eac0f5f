/*
 * Follows one reward from the pool through its start, move and end effects and back, twice over.
 * The amount waits in TempDiamond and reaches m_diamondNum when the flight lands, with the
 * counters' components present on a controller object. The second round shows that nothing is left
 * over from the first and that effects are reused.
 */
#include "engine/drawing/rendering.h"
#include "engine/ui.h"
#include "frame/object_pool_manager.h"
#include "player/global_data_manater.h"
#include "tests/frame/frame_test.h"
#include "ui/main_screen/effect_management.h"
#include "ui/main_screen/money_counters.h"
#include "ui/main_screen/service_up_manage.h"

namespace {

class RewardFlights : public FrameTest {
 protected:
  // A template whose first child holds particles of about a second.
  static Ref<Object> Effect(const std::string& name) {
    const Ref<Object> effect = engine::NewTemplateObject(name);
    engine::NewTemplateObject("Particles", effect)->Add<engine::ParticleSystem>();
    return effect;
  }
  // Lists active children in order, with the "(Clone)" suffix cut off. A name without a bracket is
  // kept whole, as find then returns npos.
  static std::string Shown(Ref<Object> canvas) {
    std::string names;
    for (Ref<Object> effect : canvas->Children())
      if (effect->Active()) names += effect->Name().substr(0, effect->Name().find('(')) + " ";
    return names;
  }
};

}  // namespace

TEST_F(RewardFlights, ARewardFliesLandsAndReturnsToItsPool) {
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
    // The pool is asked for the template's name followed by the "1" given to Init.
    const Ref<EffectManagement> reward =
        ObjectPoolManager::Instance().GetObject("EffectInit1")->Get<EffectManagement>();
    reward->effectType = 1;
    reward->GameEffectInit(parts, canvas, {200, 0, 0}, {100, 0, 0});
    EXPECT_EQ(Shown(canvas), "start ");
    // Half a second in, the flight is still moving and the total unchanged; at 1.2 s it has landed
    // and the 5 are added.
    Step(0.5f);
    EXPECT_EQ(Shown(canvas), "start move ");
    EXPECT_EQ(player.m_diamondNum, 100 + 5 * round);
    Step(0.7f);
    EXPECT_EQ(Shown(canvas), "start end ");
    EXPECT_EQ(player.m_diamondNum, 105 + 5 * round);
    // The end effect appears at the first of the two positions, where the flight lands.
    EXPECT_EQ(canvas->Child(2)->Position(), engine::Vec3(200, 0, 0));
    Step(3);
    EXPECT_EQ(Shown(canvas), "");
    EXPECT_FALSE(reward->object()->Active());
    if (round == 0) ObjectPoolManager::Instance().GetObject("EffectInit1");  // so that the used one is next
  }
  // Two rounds made three effects in all, not six.
  EXPECT_EQ(canvas->ChildCount(), 3);
}
