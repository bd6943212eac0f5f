#include <gtest/gtest.h>

#include "engine/drawing/graphics.h"
#include "guests/visits/custom_companion_action.h"
#include "spare/under_water_fog.h"
#include "tests/guests/full_house.h"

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
  engine::Graphics::SetGlobalFloat("_WaterLocalUvNX", 1);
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
