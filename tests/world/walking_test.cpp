/*
 * Checks how an ActionBase walks between waypoints: arriving, pausing, getting stuck, falling and
 * going down a ramp. The fixture lays a floor and four points, builds the paths over them and
 * gives the path list to one Walker. Walk sets both ends and begins, Step moves time on, and the
 * Walker's counters tell what happened on the way. Speed is about 3 units a second, which explains
 * most of the times used here.
 */
#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/motion/animator.h"
#include "engine/physics/capsule_mover.h"
#include "engine/physics/collider.h"
#include "tests/frame/frame_test.h"
#include "tutorial/tutorial_manager.h"
#include "world/characters/action_base.h"
#include "world/points/point_manager.h"

using engine::Vec3;

namespace {

// Counts the calls that ActionBase makes on its way. Only an arrival goes on to the base; the
// other two replace what it would do, so a stuck walker stays where it is and can be looked at.
class Walker : public ActionBase {
 public:
  void BreastTheYarn() override {
    ActionBase::BreastTheYarn();
    ++arrivals;
  }
  void ChangeShifts() override { ++close; }
  void ProtectToReset() override { ++stuck; }

  int arrivals = 0, close = 0, stuck = 0;
};

class Walking : public FrameTest {
 protected:
  Walking() {
    // The centre lies half a unit down and the box is one unit high, so the floor's surface is at
    // 0.
    AddBox({0, -0.5f, 0}, {100, 1, 100});
    points_ = {Point({0, 0, 0}), Point({10, 0, 0}), Point({10, 0, 10}), Point({-10, 0, -10})};
    find_.InitPath(points_);
    const Ref<Object> object = engine::NewObject("custom1");
    object->SetPosition({0, 0.1f, 0});
    object->SetLayer("Water");
    walker = object->Add<Walker>();
    walker->Init();
    // Comes after InitPath, which makes the list out of the points.
    walker->SetPathIdList(find_.GetPathIdList());
  }
  // Lesson flag and path data are put back, so the next test starts without them.
  ~Walking() override {
    TutorialManager::IsTutorial = false;
    find_.OnDispose();
  }

  static Ref<Object> Point(Vec3 place) {
    return PointManager::CreatePoint(nullptr, place, "hall", 2, NPCPointType::MovePoint, "");
  }
  static Ref<Object> AddBox(Vec3 place, Vec3 size) {
    const Ref<Object> box = engine::NewObject("box");
    box->SetPosition(place);
    box->Add<engine::BoxCollider>()->SetSize(size);
    return box;
  }
  void Walk(int from, int to) {
    walker->SetStartPoint(points_[from]);
    walker->SetEndPoint(points_[to]);
    walker->Begin();
  }
  // Measured on the ground only; the height of point and walker does not matter.
  float DistanceTo(int point) const {
    const Vec3 way = points_[point]->Position() - walker->object()->Position();
    return glm::length(engine::Vec2(way.x, way.z));
  }

  FindPath find_;
  std::vector<Ref<Object>> points_;
  Ref<Walker> walker;
};

}  // namespace

TEST_F(Walking, ArrivesOnceWhateverTheLengthOfAFrame) {
  for (float frame : {0.01f, 0.05f, 0.3f}) {
    SCOPED_TRACE(frame);
    // Counters start anew for each frame length, and the way back below returns the walker to
    // point 0.
    walker->arrivals = walker->close = 0;
    Walk(0, 2);
    EXPECT_TRUE(walker->GetBegin());
    // The straight way is 14.1 units, about 4.7 seconds: 3.9 is too early and 5.9 is enough.
    Step(3.9f, frame);
    EXPECT_EQ(walker->arrivals, 0);
    Step(2, frame);
    EXPECT_EQ(walker->arrivals, 1);
    EXPECT_GT(walker->close, 0);
    EXPECT_LE(DistanceTo(2), 0.2f);
    // On arrival the end becomes the start of the next walk.
    EXPECT_EQ(walker->GetStartPoint(), points_[2]);
    EXPECT_FALSE(walker->GetBegin());
    Walk(2, 0);
    Step(9, frame);
    EXPECT_LE(DistanceTo(0), 0.2f);
  }
}

TEST_F(Walking, WithoutAWayItStandsStill) {
  // Start and end are the same, so the arrival comes within Begin, before any frame.
  Walk(0, 0);
  EXPECT_EQ(walker->arrivals, 1) << "it is there already";
  walker->SetEndPoint(nullptr);
  walker->Begin();
  EXPECT_FALSE(walker->GetBegin());
  // Now neither end is set, and Begin arrives at once as it does with two equal points.
  walker->SetStartPoint(nullptr);
  walker->Begin();
  EXPECT_EQ(walker->arrivals, 2);
}

TEST_F(Walking, PausesAndGoesOn) {
  Walk(0, 1);
  Step(1);
  walker->Pause();
  const float left = DistanceTo(1);
  Step(1);
  // Compared exactly, since a paused walker may not drift at all.
  EXPECT_EQ(DistanceTo(1), left);
  walker->Resume();
  Step(1);
  EXPECT_NEAR(DistanceTo(1), left - 3, 0.3f);
}

TEST_F(Walking, TellsWhenItGetsNowhere) {
  // A long wall turned by 45 degrees, square across the way to point 3, so there is no sliding
  // along it.
  AddBox({-5, 1, -5}, {0.4f, 3, 30})->SetEuler({0, -45, 0});
  Walk(0, 3);
  Step(12.5f);
  EXPECT_EQ(walker->stuck, 0) << "it got to the wall in two seconds";
  Step(2);
  EXPECT_EQ(walker->stuck, 1);
  TutorialManager::IsTutorial = true;
  // Time enough for another report, were it not for the lesson.
  Step(25);
  EXPECT_EQ(walker->stuck, 1) << "never during a lesson";
}

TEST_F(Walking, FallsBeforeItWalks) {
  walker->object()->SetPosition({0, 3, 0});
  Walk(0, 1);
  Step(0.2f);
  // Still the full ten units away on the ground: it makes no headway in the air.
  EXPECT_NEAR(DistanceTo(1), 10, 0.01f);
  Step(5);
  EXPECT_EQ(walker->arrivals, 1);
}

TEST_F(Walking, GoesDownARampAsFastOnEveryScreen) {
  // The ramp's surface is about 5.35 high at x = 0 and 1.7 at x = 10. The walker is set down at
  // 5.5, just above it, and has to keep to the slope.
  AddBox({5, 3, 0}, {20, 1, 10})->SetLocalEuler({0, 0, -20});
  const auto seconds = [this](int pictures) {  // a second
    walker->object()->SetPosition({0, 5.5f, 0});
    walker->arrivals = 0;
    Walk(0, 1);
    int passed = 0;
    // Ends after 20 seconds at the latest; a walker that never arrives then fails the comparison
    // instead of hanging the test.
    for (; walker->arrivals == 0 && passed < 20 * pictures; ++passed) engine::Engine::Frame(1.f / pictures);
    return static_cast<float>(passed) / pictures;
  };
  const float usual = seconds(30);
  EXPECT_LT(usual, 4);
  for (const int pictures : {60, 144, 240}) EXPECT_NEAR(seconds(pictures), usual, 0.3f) << pictures;
}

TEST_F(Walking, SmokeGoesByItself) {
  walker->SetSmokePrefab(engine::NewTemplateObject("Yanwu"));
  walker->PlaySmokeEffect();
  Step(0.6f);
  walker->PlaySmokeEffect();
  // The first smoke would be 1.3 seconds old by now, the second is 0.7. At the last check the
  // second has reached 1.3 and is gone too.
  Step(0.7f);
  EXPECT_TRUE(engine::Find("Yanwu(Clone)")) << "the second one";
  Step(0.6f);
  EXPECT_FALSE(engine::Find("Yanwu(Clone)"));
}
