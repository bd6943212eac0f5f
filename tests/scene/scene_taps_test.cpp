#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/names.h"
#include "tests/support/game.h"
#include "ui/page_frame.h"
#include "world/models/model_manager.h"

using support::Game;

namespace {

// Presses the scene at a place and lets go so many pixels beside it.
void Tap(Game& game, Vec3 place, float moved) {
  const Vec2 at = Vec2(engine::Camera::Main()->WorldToScreen(place));
  engine::Input::FeedPointer(0, true, at);
  game.Step(0.04f);
  engine::Input::FeedPointer(0, false, at + Vec2(moved, 0));
  game.Step(0.04f);
}

std::string Opened() {
  const Ref<PageFrame> top = PageFrame::Top();
  return top ? top->Name() : "";
}

TEST(SceneTaps, ATapOnAnAreaOpensItAndADragDoesNot) {
  Game game;
  game.EnterMap();
  game.Step(2);
  struct Case {
    const char* area;
    float moved;
    const char* page;
  };
  const Vec2 beside = Vec2(engine::Screen::Width() * 0.5f, engine::Screen::Height() * 0.78f);
  for (const Case& c :
       {Case{"chip_room", 9, "GoodsProperty"}, {"chip_room", 10, ""}, {"manager_area", 0, "facilitiesManagement"}}) {
    SCOPED_TRACE(c.area);
    const Vec3 place = ModelManager::Instance->GetRegionCentreByName(c.area);
    engine::Camera::Main()->object()->SetPosition(place + Vec3(-118, 100, -118));
    Tap(game, place, c.moved);
    EXPECT_EQ(Opened(), c.page);
    game.Step(1);
    if (Opened().empty()) continue;
    // a press beside the panel closes it, and its release opens nothing
    engine::Input::FeedPointer(0, true, beside);
    game.Step(0.04f);
    engine::Input::FeedPointer(0, false, beside);
    game.Step(1);
    EXPECT_EQ(Opened(), "");
  }
}

}  // namespace
