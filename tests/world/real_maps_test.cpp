/*
 * Plays the packed maps and checks that people can live in them: visitors reach the areas,
 * waypoints lie on a floor, characters have models and voices, and going back and forth between
 * maps does not use up memory. Each test builds its own RealMap and enters a map before it looks
 * at anything. The RealMaps tests run once for each map id listed with the suite, the RealGame
 * tests once.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "frame/sound/audio_load.h"
#include "tests/world/real_map.h"
#include "world/characters/action_base.h"
#include "world/points/point_manager.h"

namespace {

// Points lower than this are left out of both the walks and the floor check.
constexpr float kSea = -15;

// Walks there once.
class Visitor : public ActionBase {
 public:
  // The base runs first, so an arrival is still handled as for other characters; the flag then
  // stays up for good.
  void BreastTheYarn() override {
    ActionBase::BreastTheYarn();
    arrived = true;
  }
  bool arrived = false;
};

// Place has already given `from` to the NPCManager, so only the end is set here, and it has to be
// set before Begin.
Ref<Visitor> Send(Ref<Object> from, Ref<Object> to) {
  const Ref<Visitor> visitor = RealMap::Place<Visitor>(from);
  visitor->SetEndPoint(to);
  visitor->Begin();
  return visitor;
}

}  // namespace

class RealMaps : public testing::TestWithParam<std::string> {};

TEST_P(RealMaps, TwentyVisitorsReachEveryArea) {
  RealMap game;
  // Both rounds use the same running game; the second Own replaces the first one's areas.
  for (bool best : {false, true}) {
    game.Own(GetParam(), best);
    ASSERT_TRUE(game.Enter(GetParam()));
    std::vector<Ref<Visitor>> visitors;
    for (const auto& [region, points] : PointManager::GetMovePointsTransList()) {
      for (int i = 0; i < 20 && !points.empty(); ++i) {
        const Ref<Object> to = PointManager::GetMovePointTran(region);
        // A point in the sea uses up its turn, so a region can get fewer than twenty visitors.
        if (to->Position().y < kSea) continue;  // only boats go there
        visitors.push_back(Send(PointManager::GetMovePointTran("born_area", NPCPointType::BornPoint), to));
      }
    }
    // Without this a map with hardly any points would pass, as nobody could be late.
    EXPECT_GT(visitors.size(), 300u);
    for (int second = 0; second < 180; ++second) game.Step(1);
    // Grouped by destination, so a point that cannot be reached is reported once with its number
    // of visitors.
    std::map<std::string, int> late;
    for (const Ref<Visitor>& visitor : visitors)
      if (!visitor->arrived) ++late[visitor->GetEndPoint()->Name()];
    for (const auto& [point, count] : late) ADD_FAILURE() << count << " never came to " << point;
  }
}

// Cases are named by map id; by default map 101 would appear as number 5.
INSTANTIATE_TEST_SUITE_P(Map, RealMaps, testing::Values("1", "2", "3", "4", "5", "101"),
                         [](const auto& map) { return map.param; });

TEST_P(RealMaps, WhoeverIsPutOnAWaypointStandsOnTheFloor) {
  RealMap game;
  game.Own(GetParam(), true);
  ASSERT_TRUE(game.Enter(GetParam()));
  for (const Ref<Object>& point : PointManager::GetPathPontsList()) {
    const Vec3 feet = PointManager::FloorUnder(point);
    if (feet.y < kSea) continue;
    // The line runs from 0.3 above the feet to 0.3 below and takes in every layer but these four,
    // so points, regions and the like do not pass for a floor.
    const auto floor = engine::Physics::LineCast(feet + Vec3(0, 0.3f, 0), feet - Vec3(0, 0.3f, 0),
                                                 ~engine::Layers({"Point", "Region", "Water", "Outdoor"}));
    ASSERT_TRUE(floor) << point->Name();
    EXPECT_NEAR(floor->point.y, feet.y, 0.07f) << point->Name();
  }
}

TEST(RealGame, CharactersAreThereAndCanMoveAndSpeak) {
  RealMap game;
  ASSERT_TRUE(game.Enter("2"));
  game.Step(1);
  EXPECT_GT(AIPrefabLoad::npcPrefabList.size(), 50u);
  for (const auto& character : AIPrefabLoad::npcPrefabList) {
    // Has to stop the test on failure, because the next line goes through the template.
    ASSERT_TRUE(character->npc_prefab) << character->name;
    EXPECT_TRUE(character->npc_prefab->GetInChildren<engine::Animator>()) << character->name;
    // Clothing is the name of another entry; empty means there is none to look for.
    EXPECT_TRUE(character->clothing.empty() || AIPrefabLoad::npcInfoList.contains(character->clothing));
  }
  for (const auto& [name, effect] : AIPrefabLoad::otherPref) EXPECT_TRUE(effect) << name;
  EXPECT_NEAR(engine::Find("audioListener")->Position().y, 0, 10) << "too far up to hear them";
  EXPECT_FALSE(AudioLoad::clipInfoList.empty());
  for (const auto& [name, voice] : AudioLoad::clipInfoList) EXPECT_TRUE(voice.audioClip) << name;
}

TEST(RealGame, AChangeOfMapLeavesNothingBehind) {
  RealMap game;
  for (const char* map : {"2", "3"}) game.Own(map, false);
  ASSERT_TRUE(game.Enter("2"));
  size_t memory = 0;
  for (int change = 0; change < 20; ++change) {
    ASSERT_TRUE(game.ChangeTo(change % 2 ? "2" : "3")) << change;
    // Measured after the second change, when both maps have been loaded by way of the scene
    // between and map 2 is open. The last change, number 19, ends on map 2 as well, so like is
    // compared with like, with one percent to spare.
    if (change == 1) memory = mallinfo2().uordblks;
  }
  EXPECT_LE(mallinfo2().uordblks, memory * 1.01);
}
