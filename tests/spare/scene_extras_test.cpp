#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "frame/game_configs.h"
#include "guests/visits/custom_companion_action.h"
#include "spare/late_loads.h"
#include "spare/shader_values.h"
#include "spare/swinging_camera.h"
#include "spare/under_water_fog.h"
#include "tests/guests/full_house.h"
#include "tests/support/game.h"

TEST(SceneExtras, FollowTheWaterAndTheirLeader) {
  FullHouse house("2");
  const Ref<Object> wind = engine::NewObject("Wind"), camera = engine::NewObject("Camera");
  wind->Add(*engine::FindClass("WindZoneRot"));
  const auto fog = camera->Add<UnderWaterFog>();
  camera->SetPosition({0, 1, 0});
  camera->Add(*engine::FindClass("FogControl"));
  house.Run(0.1f);
  EXPECT_NEAR(wind->Euler().y, 320, 0.1f);
  EXPECT_FALSE(fog->Enabled());
  ShaderValues::numbers["_WaterLocalUvNX"] = 1;
  camera->SetPosition({0, -1, 0});
  house.Run(0.1f);
  EXPECT_NEAR(wind->Euler().y, 50, 0.1f);
  EXPECT_TRUE(fog->Enabled());
  EXPECT_EQ(fog->fogColor.a, 1);

  Parameters::STAY_TIME = 120;
  for (const char* kind : {"CustomTouristAction", "CustomTourAction"}) {
    const auto come = [&](const char* behaviour) {
      return house.Entrance(FullHouse::Door(), behaviour, CustomType::companionGambler)->Get<CustomCompanionAction>();
    };
    const auto leader = come(kind), other = come("CustomCompanionAction");
    leader->AddFollower(other);
    house.Run(20);
    EXPECT_LT(glm::distance(leader->object()->Position(), other->object()->Position()), 3) << kind;
  }
  EXPECT_TRUE(house.Await([&] { return house.guests.empty(); }, 1500));
}

TEST(SceneExtras, ACameraSwingsOnAndLoadsComeLate) {
  support::Game game;
  game.EnterMap();
  const Ref<Object> object = engine::Camera::Main()->object();
  Destroy(CameraController::Instance);
  game.Step(0.1f);
  const Ref<SwingingCamera> camera = object->Add<SwingingCamera>();
  const Vec3 place = object->Position();
  camera->m_bMove = true;
  camera->m_dragDir = {1, 0, 0};
  camera->speed = 4;
  camera->accel = 4;
  game.Step(2);
  EXPECT_FALSE(camera->m_bMove);
  EXPECT_LE(object->Position().x, place.x + 2.1f);
  bool there = false;
  camera->LookModel("0", {1, 0, 2}, true, [&] { there = true; });
  game.Step(1);
  EXPECT_TRUE(there);
  EXPECT_EQ(object->Position(), Vec3(-117, 100, -116));

  engine::Asset<Template> fetched;
  camera->StartTask(LoadPre(GameConfigs::GetUIPath("goodsattribute"), [&](const auto& loaded) { fetched = loaded; }));
  EXPECT_TRUE(game.Await([&] { return fetched != nullptr; }, 5));
  camera->StartTask(LoadDelay());
  EXPECT_TRUE(game.Await([&] { return !object; }, 5));
}
