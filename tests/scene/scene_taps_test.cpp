/*
 * Feeds pointer, touch and key input into a running game and checks which page it opens or closes.
 * A test moves the main camera to bring a place of the scene into view, projects that place to
 * pixels and presses and releases there. The game is stepped between these inputs, so that its
 * frames see the one state before the next. The name of the top PageFrame then tells what the
 * gesture did, and an empty name means that no page is open.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/names.h"
#include "engine/physics/collider.h"
#include "frame/buses/delegete_manager.h"
#include "staff/call_service.h"
#include "tests/support/game.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "world/models/model_manager.h"

using support::Game;

namespace {

// Presses the scene at a place and lets go so many pixels beside it.
void Tap(Game& game, Vec3 place, float moved) {
  const Vec2 at = Vec2(engine::Camera::Main()->WorldToScreen(place));
  engine::Input::FeedPointer(0, true, at);
  // Without a step here the release would replace the press before a frame had seen it.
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
  // The limit between tap and drag lies at ten pixels: 9 still opens the page, 10 doesn't.
  for (const Case& c :
       {Case{"chip_room", 9, "GoodsProperty"}, {"chip_room", 10, ""}, {"manager_area", 0, "facilitiesManagement"}}) {
    SCOPED_TRACE(c.area);
    const Vec3 place = ModelManager::Instance->GetRegionCentreByName(c.area);
    engine::Camera::Main()->object()->SetPosition(place + Vec3(-118, 100, -118));
    Tap(game, place, c.moved);
    EXPECT_EQ(Opened(), c.page);
    Tap(game, place, c.moved);  // a double click leaves it open
    game.Step(1);
    EXPECT_EQ(Opened(), c.page);
    // After a drag there is no panel to close.
    if (Opened().empty()) continue;
    // a press beside the panel closes it, and its release opens nothing
    engine::Input::FeedPointer(0, true, beside);
    game.Step(0.04f);
    engine::Input::FeedPointer(0, false, beside);
    game.Step(1);
    EXPECT_EQ(Opened(), "");
  }
}

TEST(SceneTaps, APressThatClosesAPanelOpensNothingElse) {
  Game game;
  game.EnterMap();
  game.Step(2);
  const Ref<engine::Camera> camera = engine::Camera::Main();
  const Vec3 site = engine::Find("slot_machine|CanBuild")->Position();
  // Lowering the camera by this much moves the site up in the picture, clear of the panel.
  const Vec3 above = camera->object()->Up() * camera->Size() * 0.6f;  // the panel
  ASSERT_TRUE(Page::Open("GoodsProperty", {"chip_room", -1}));
  // The same tap twice: the first closes the open panel and does nothing else, the second finds no
  // panel and opens the page of the site.
  for (const char* opened : {"", "BuildingAreaPage"}) {
    game.Step(2);
    camera->object()->SetPosition(site + Vec3(-118, 100, -118) - above);
    Tap(game, site, 0);
    EXPECT_EQ(Opened(), opened);
  }
}

// A thing of this layer between the camera and the place.
Ref<Object> Before(Vec3 place, const char* name, const char* layer) {
  const Ref<Object> thing = engine::NewObject(name);
  // Going back against the view direction puts the thing in front of the place, under the same
  // tap.
  thing->SetPosition(place - engine::Camera::Main()->object()->Forward() * 20.f);
  thing->SetLayer(layer);
  thing->Add<engine::BoxCollider>();
  return thing;
}

TEST(SceneTaps, GoToWhoHasSomethingToOfferElseToTheAreaBehind) {
  Game game;
  game.EnterMap();
  game.Step(2);
  const Vec3 place = ModelManager::Instance->GetRegionCentreByName("chip_room");
  engine::Camera::Main()->object()->SetPosition(place + Vec3(-118, 100, -118));
  // The marker's name holds the area and the game, and this 3 comes back at the end of the request
  // "7093 0 3".
  const Ref<Object> marker = Before(place, "chip_room|3", "SmallGame");
  // The guest has nothing to offer and stays for both taps, so the second one has to reach the
  // area through him.
  Before(place, "guest", "Water");
  game.Sent();
  Tap(game, place, 0);
  EXPECT_THAT(game.Sent(), testing::Contains("7093 0 3"));
  Destroy(marker);
  game.Step(1);
  Page::Close("smallgamewindow");
  game.Step(1);
  Tap(game, place, 0);
  EXPECT_EQ(Opened(), "GoodsProperty");
}

// On an area, and on the bubble of somebody who walks before it.
TEST(SceneTaps, ADragAndTwoFingersThatZoomAreNoTaps) {
  Game game;
  game.EnterMap();
  game.Step(2);
  // Static, because the listener is a plain function pointer and its lambda can't capture a local
  // variable.
  static int calls = 0;
  DelegeteManager::AddEventListener(
      "get_diamond", +[](EventData&) { ++calls; });
  const Vec3 place = ModelManager::Instance->GetRegionCentreByName("chip_room");
  const Vec2 beside(0, 60);  // pixels
  for (const bool bubble : {false, true}) {
    if (bubble) {
      const Ref<Object> one = Before(place, "bubble", "Water");
      one->Add<CallService>()->Init(one->Get<engine::BoxCollider>(), EmployEvent::get_diamond);
    }
    for (const char* gesture : {"zoom", "drag", "tap"}) {
      SCOPED_TRACE(gesture);
      engine::Camera::Main()->object()->SetPosition(place + Vec3(-118, 100, -118));
      const Vec2 at = Vec2(engine::Camera::Main()->WorldToScreen(place));
      const bool zoom = gesture == std::string("zoom"), drag = gesture == std::string("drag");
      engine::Input::FeedTouch(1, engine::TouchPhase::Began, at);
      if (zoom) engine::Input::FeedTouch(2, engine::TouchPhase::Began, at + beside);
      game.Step(0.04f);
      // The second finger leaves first. The first one then ends where it began, which looks like a
      // tap unless the zoom is remembered.
      if (zoom) engine::Input::FeedTouch(2, engine::TouchPhase::Ended, at + beside);
      if (drag) engine::Input::FeedTouch(1, engine::TouchPhase::Moved, at + beside);
      game.Step(0.5f);
      engine::Input::FeedTouch(1, engine::TouchPhase::Ended, drag ? at + beside : at);
      game.Step(0.1f);
      const bool tap = !zoom && !drag;
      // The count isn't reset between gestures. That works because the tap on the bubble is the
      // last gesture of the last round: 0 up to then, 1 after it.
      EXPECT_EQ(calls, tap && bubble);
      EXPECT_EQ(Opened(), tap && !bubble ? "GoodsProperty" : "");
    }
    // A page left open by the tap on the area would be in the way of the round with the bubble.
    if (const Ref<PageFrame> top = PageFrame::Top()) Destroy(top->object());
    game.Step(1);
  }
}

TEST(SceneTaps, EscapeClosesThePageOnTop) {
  Game game;
  game.EnterMap();
  game.Step(5);
  for (const Ref<PageFrame>& open : engine::FindAll<PageFrame>()) Destroy(open->object());  // a welcome
  const std::vector<std::string> pages = {"UIMail", "UISelectHead"};
  for (const std::string& page : pages) {
    ASSERT_TRUE(Page::Open(page));
    game.Step(1);
  }
  // One press closes one page: first UISelectHead, opened last, then UIMail. The key is released
  // in between so that the second press counts as a new one.
  for (const bool second : {false, true}) {
    engine::Input::FeedKey(engine::Key::Escape, true);
    game.Step(0.1f);
    engine::Input::FeedKey(engine::Key::Escape, false);
    game.Step(1);
    EXPECT_FALSE(Page::IsOpen(pages[1]));
    EXPECT_EQ(Page::IsOpen(pages[0]), !second);
  }
}

}  // namespace
