/*
 * Moves the map camera by drags, wheel, pinches and calls, and checks where it looks and how large
 * its view is. The fixture builds a flat map with one region and a live camera copied from a
 * template. Tests feed input, step the engine so that it is read, then compare ground points or
 * view sizes. Scripted looks take about a second, during which fingers must be ignored.
 */
#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "tests/world/map_test.h"
#include "tutorial/tutorial_manager.h"
#include "world/camera_controller.h"

using engine::Camera;
using engine::Input;
using engine::TouchPhase;
using engine::Vec2;
using engine::Vec3;

namespace {

// From the ground point in the picture's middle to the camera. At a pitch of 30.93° and a height
// of 100 the distance along the ground is about 167, which is 118 on both axes at a yaw of 45°.
constexpr Vec3 kFromGround{-118, 100, -118};

// A map of 400 × 400 m; the camera looks at its middle.
class CameraTest : public MapTest {
 protected:
  CameraTest() {
    rows = {"SceneArea 1 scene_id=5 area_id=bar showInUI=1"};
    Region("bar").AreaMeshData = {{10, 0, 20, ""}, {29, 0, 29, ""}};
    Open();
    const Ref<Object> object = engine::NewTemplateObject("Main Camera");
    object->Add<Camera>()->SetSize(20);
    engine::NewTemplateObject("audioListener", object);
    // The corners are set by field name on the template, so the copy made below already has them
    // when it comes to life.
    const Ref<CameraController> fields = object->Add<CameraController>();
    *static_cast<Vec3*>(Field(*fields, "LBCornerPos")) = Vec3(-200, 0, -200);
    *static_cast<Vec3*>(Field(*fields, "RTCornerPos")) = Vec3(200, 0, 200);
    const Ref<Object> live = engine::Instantiate(object, kFromGround, engine::FromEuler({30.93f, 45, 0}));
    Destroy(object);
    view = live->Get<Camera>();
    camera = live->Get<CameraController>();
    Step(0.05f);
  }
  // The flag is static and would otherwise leak into the next test.
  ~CameraTest() override { TutorialManager::IsTutorial = false; }

  static void* Field(CameraController& of, const char* name) {
    return engine::ClassOf<CameraController>().Field(of, name)->In(of);
  }
  // Holds only while the camera keeps its angle and a height of 100.
  Vec3 LooksAt() const { return camera->object()->Position() - kFromGround; }
  // Press, move and release get separate steps, so that each is seen in its own frame. The last
  // two seconds let the camera come to rest.
  void Drag(Vec2 from, Vec2 to) {
    Input::FeedPointer(0, true, from);
    Step(0.05f);
    Input::FeedMove(to);
    Step(0.05f);
    Input::FeedPointer(0, false, to);
    Step(2);
  }

  Ref<CameraController> camera;
  Ref<Camera> view;
};

}  // namespace

TEST_F(CameraTest, FollowsTheFingerAndStaysInsideTheMap) {
  Drag({500, 900}, {700, 900});
  const Vec3 place = LooksAt();
  EXPECT_LT(place.x, -2);
  EXPECT_NEAR(place.z, -place.x, 0.5f) << "sideways is along the diagonal";
  Drag({500, 900}, {300, 900});
  EXPECT_NEAR(LooksAt().x, 0, 0.7f);

  // Far more dragging than the map has room for. The view must stop short of the corner at -200,
  // and one more drag may not shift it at all.
  for (int i = 0; i < 40; ++i) Drag({500, 300}, {500, 1700});
  const Vec3 corner = LooksAt();
  EXPECT_GT(corner.x, -200);
  EXPECT_LT(corner.x, -100);
  Drag({500, 300}, {500, 1700});
  EXPECT_EQ(LooksAt(), corner);
}

TEST_F(CameraTest, ZoomsBetweenItsLimits) {
  const auto under_pointer = [this] {
    // Follows the ray to the ground at y = 0. From a height of 100 with direction.y = -0.5 the
    // factor is -200, so the point lies 200 lengths ahead.
    const engine::Ray ray = view->ScreenRay(Input::PointerPosition());
    return ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
  };
  Input::FeedMove({100, 200});
  Step(0.05f);
  const Vec3 place = under_pointer();
  Input::FeedWheel(1);
  Step(1);
  EXPECT_LT(view->Size(), 20);
  EXPECT_LT(glm::distance(under_pointer(), place), 0.1f);
  // Fifty notches go far past either limit, so the size must be exactly 10 or 30.
  for (const auto& [notches, size] : {std::pair(50.f, 10.f), {-50.f, 30.f}}) {
    Input::FeedWheel(notches);
    Step(1);
    EXPECT_EQ(view->Size(), size);
  }
  for (int finger : {0, 1}) Input::FeedTouch(finger, TouchPhase::Began, {500, 800 + 300.f * finger});
  Step(0.05f);
  Input::FeedTouch(1, TouchPhase::Moved, {500, 1500});
  Step(0.1f);
  EXPECT_LT(view->Size(), 30) << "fingers moving apart come closer";
}

TEST_F(CameraTest, APinchZoomsAsFarOnEveryScreen) {
  // The same spread, from 300 to 500 pixels in a quarter of a second, is cut into the given number
  // of frames. The result is how much the size shrank from 20, which must hardly depend on the
  // frame rate.
  const auto zoomed = [this](int pictures) {
    view->SetSize(20);
    for (int finger : {0, 1}) Input::FeedTouch(finger, TouchPhase::Began, {500, 800 + 300.f * finger});
    engine::Engine::Frame(1.f / 60);
    for (int i = 1; i <= pictures; ++i) {  // in a quarter of a second
      Input::FeedTouch(1, TouchPhase::Moved, {500, 1100 + 200.f * i / pictures});
      engine::Engine::Frame(0.25f / pictures);
    }
    // The second finger lifts at 800 + 500 = 1300, just where it stopped, so that the release adds
    // no movement.
    for (int finger : {0, 1}) Input::FeedTouch(finger, TouchPhase::Ended, {500, 800 + 500.f * finger});
    Step(0.1f);
    return 20 - view->Size();
  };
  const float usual = zoomed(15);
  EXPECT_GT(usual, 1);
  EXPECT_NEAR(zoomed(60), usual, 0.1f);
  EXPECT_NEAR(zoomed(7), usual, 0.1f);
}

TEST_F(CameraTest, LooksAtAPlaceOnARaisedFloor) {
  const Vec3 place(30, 15, -20);
  camera->LookAt(place, 20);
  Step(1.1f);
  // Aiming at the ground below the place would leave it off centre, since it lies 15 above.
  EXPECT_LT(glm::distance(engine::Vec2(view->WorldToScreen(place)), {540, 960}), 2) << "the middle of the picture";
}

TEST_F(CameraTest, LooksAtRegionsAndComesBack) {
  engine::NewObject("floor")->Add<engine::BoxCollider>()->SetSize({400, 0.1f, 400});
  int done = 0;
  const auto count = [&done] { ++done; };
  camera->LookRegion("bar", false, count, Vec3(0), 25);
  Drag({500, 900}, {700, 900});
  EXPECT_EQ(done, 1);
  const Vec3 bar = ModelManager::Instance->GetRegionCentreByName("bar");
  EXPECT_LT(glm::distance(LooksAt(), bar), 0.01f) << "deaf to fingers on its way";
  EXPECT_LT(glm::distance(engine::Find("audioListener")->Position(), bar), 2) << "what is seen there is heard";
  EXPECT_GE(view->Size(), 20);
  // A second look before any return. ResetPos must go back to the size of 20 from before the first
  // look, and undo the height of 5 given here.
  camera->LookRegion("bar", true, count, Vec3(0, 5, 0), 25);
  Step(1.1f);
  camera->ResetPos();
  Step(0.6f);
  EXPECT_NEAR(view->Size(), 20, 0.01f) << "the size before the first of them";
  EXPECT_NEAR(camera->object()->Position().y, 100, 0.01f);

  camera->LookRegion("nowhere", false, count, Vec3(0), 25);
  Drag({500, 900}, {700, 900});
  EXPECT_EQ(done, 2);
  EXPECT_GT(glm::distance(LooksAt(), bar), 1) << "nothing to look at: it can be moved at once";
}

TEST_F(CameraTest, ComesBackFromTheEdgeToWhereItMayStay) {
  Input::FeedWheel(-50);
  Step(1);
  // The offset takes the view close to the map's edge, with the size at its largest.
  camera->LookRegion("bar", true, nullptr, Vec3(185, 0, 185), 25);
  Step(1.1f);
  camera->ResetPos();
  Step(0.6f);
  const Vec3 before = LooksAt();
  // A drag of one pixel makes the camera apply its bounds. If ResetPos had left it outside them,
  // it would jump here.
  Drag({500, 900}, {501, 900});
  EXPECT_LT(glm::distance(LooksAt(), before), 1);
}

TEST_F(CameraTest, FollowsAndLeavesTheLessonAlone) {
  const Ref<Object> guest = engine::NewObject("guest");
  guest->SetPosition({30, 0, 10});
  TutorialManager::IsTutorial = true;
  camera->SetFollow(guest, 15);
  // The drag must not pull the camera off the guest.
  Drag({500, 900}, {700, 900});
  Step(3);
  EXPECT_LT(glm::distance(LooksAt(), guest->Position()), 0.2f);
  EXPECT_NEAR(view->Size(), 15, 0.01f);
  // Following ends with the guest, without a call to stop it.
  Destroy(guest);
  EXPECT_FALSE(camera->IsFollowing());
  Step(0.1f);

  player.TutorialIndex = 4;
  camera->LookEmployer({0, 0, 0}, 12);
  Step(1.1f);
  // During the lesson this look may not change the size: it stays at 15 and doesn't go to 12.
  EXPECT_NEAR(view->Size(), 15, 0.01f);
  // The destructor resets just IsTutorial, so the index is put back here.
  player.TutorialIndex = 0;
}
