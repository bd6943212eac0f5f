/*
 * Checks two parts of a scene that need no whole map: a road barrier that goes up on an event and
 * comes down after a while, and the character lists that AIPrefabLoad fills from the NPCInfos
 * rows. Both tests work on templates made on the spot. The second runs Init twice, to show that
 * the lists are built anew and not added to.
 */
#include <gmock/gmock.h>

#include "engine/motion/animator.h"
#include "frame/buses/delegete_manager.h"
#include "tests/world/map_test.h"
#include "world/characters/ai_prefab_load.h"
#include "world/models/road_bar_action.h"

using engine::Animator;
using testing::Contains;
using testing::HasSubstr;

using SceneParts = MapTest;

TEST_F(SceneParts, ABarrierOpensForEveryVehicle) {
  const Ref<Object> barrier = engine::NewTemplateObject("Barrier");
  barrier->Add<Animator>();
  barrier->Add<RoadBarAction>();
  const Ref<Object> live = engine::Instantiate(barrier);
  // The copy must work without its template.
  Destroy(barrier);
  // Reads the parameter afresh at each call, so the checks below follow the animator.
  const auto play = [&] { return live->Get<Animator>()->Integer("play"); };
  EXPECT_EQ(play(), RoadBarAction::up);
  Step(1.6f);
  EXPECT_EQ(play(), RoadBarAction::down);
  DelegeteManager::DispatchEvent("road_bar");
  engine::Time::SetScale(0);
  // Twice the usual wait, yet the barrier stays up: its countdown runs on scaled time.
  Step(3);
  EXPECT_EQ(play(), RoadBarAction::up) << "time stands still";
  engine::Time::SetScale(1);
  Step(1.6f);
  EXPECT_EQ(play(), RoadBarAction::down);
  Destroy(live);
  // The event must no longer reach a barrier that has been destroyed.
  DelegeteManager::DispatchEvent("road_bar");
}

TEST_F(SceneParts, CharactersAreRegisteredByTheirRows) {
  const auto provide = [](const std::string& name) {
    Provide(GameConfigs::GetUIPath(name), std::make_shared<Template>(engine::NewTemplateObject(name)));
  };
  // The other names get no template, and amy shows below what becomes of a row without one.
  for (const char* name : {"Cook01", "nan_01", "Smoke"}) provide(name);
  UseTables({
      "NPCInfos 1 name=nan_01 type=custom kind=vipGambler sex=1 age=2 clothing=nan_02",
      "NPCInfos 2 name=Cook01 type=employee kind=chef sex=1",
      "NPCInfos 3 name=bus type=car",
      "NPCInfos 4 name=ghost type=custom kind=ghost",
      "NPCInfos 5 name=nan_01 type=custom kind=normalGambler",
      "NPCInfos 6 name=Smoke type=effect",
      "NPCInfos 7 name=amy type=card kind=amy relation=1",
  });
  AIPrefabLoad::Init();
  // Of seven rows nan_01, Cook01 and amy remain. The car is not listed, ghost has an unknown kind,
  // the second nan_01 repeats a name, and Smoke goes to otherPref.
  ASSERT_EQ(AIPrefabLoad::npcPrefabList.size(), 3u);
  const NPCInfos& guest = *AIPrefabLoad::npcInfoList.at("nan_01");
  EXPECT_EQ(guest.customType, CustomType::vipGambler) << "the second row of a name is left out";
  EXPECT_EQ(guest.clothing, "nan_02");
  EXPECT_EQ(guest.npc_prefab->Name(), "nan_01");
  EXPECT_EQ(AIPrefabLoad::npcInfoList.at("Cook01")->npc_prefab->Name(), "Cook01");
  EXPECT_EQ(AIPrefabLoad::npcInfoList.at("amy")->relationId, "1");
  // A missing template does not cost the character its entry; whoever uses npc_prefab has to allow
  // for an empty one.
  EXPECT_FALSE(AIPrefabLoad::npcInfoList.at("amy")->npc_prefab) << "there is no such template";
  EXPECT_EQ(AIPrefabLoad::otherPref.at("Smoke")->Name(), "Smoke");
  EXPECT_THAT(log, Contains(HasSubstr("NPCInfos row 4")));
  EXPECT_THAT(log, Contains(HasSubstr("NPCInfos row 5")));

  // Unloading takes the templates away. Only Cook01 is provided again, so its entry is good only
  // if the second Init fetched it anew.
  for (const char* name : {"Cook01", "nan_01", "Smoke"})
    AssetManager::Instance().UnloadBundle(GameConfigs::GetUIPath(name));
  provide("Cook01");
  AIPrefabLoad::Init();
  EXPECT_EQ(AIPrefabLoad::npcPrefabList.size(), 3u);
  EXPECT_TRUE(AIPrefabLoad::npcInfoList.at("Cook01")->npc_prefab) << "those of the first time are gone";
}
