/*
 * Checks how tweens move, turn, scale, fade and count over time, and when their callbacks run.
 * Each test gets a freshly started engine with one object that carries a Rect and an Image, starts
 * tweens on it, steps the frames by hand and compares what it reads with values worked out
 * beforehand. Where a value in the middle of a tween is predicted, the easing is linear, so the
 * value follows from the share of the length that has passed.
 */
#include "engine/motion/tween.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/ui/fade_group.h"
#include "engine/ui/image.h"
#include "engine/world.h"

namespace engine {
namespace {

class TweenTest : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Start({});
    object = NewObject("thing");
    object->Add<Rect>();
    image = object->Add<Image>();
  }
  static void Run(float seconds) {
    // Rounds because a product such as seconds * 20 can come out just below a whole number, and
    // cutting it off would lose a frame. 0.45 s gives 9 frames of 0.05 s.
    for (int frame = 0; frame < static_cast<int>(std::round(seconds * 20)); ++frame) Engine::Frame(0.05f);
  }
  static Tween& Later(Ref<Tracked> owner, float seconds, std::function<void()> call) {
    // The setter does nothing, which makes the tween a plain timer: its OnDone is all that can be
    // noticed.
    return Tween::Value(owner, 0, 1, seconds, [](double) {}).OnDone(std::move(call));
  }

  Ref<Object> object;
  Ref<Image> image;
  int done = 0;
};

TEST_F(TweenTest, EveryChangeIsHalfWayAtHalfTimeAndEndsExactly) {
  Ref<Object> solid = NewObject("solid");
  Ref<Light> light = solid->Add<Light>();
  Ref<Camera> camera = solid->Add<Camera>();
  Ref<FadeGroup> group = object->Add<FadeGroup>();
  double rolled = 0;
  const Vec3 goal(0.1f, 0.7f, -0.3f);
  struct Case {
    const char* name;
    // A reference, kept while the rows after it create more tweens, so creating one must not move
    // the earlier ones in memory.
    Tween& tween;
    std::function<Vec3()> read;
    Vec3 half, end;
  };
  // From 350 to 20 degrees the short way is 30 forward, so half way is 365, read back as 5. The
  // long way would pass 185 instead.
  solid->SetLocalEuler({0, 0, 350});
  // The number row starts at 20,000,001, which a float cannot hold, as odd whole numbers are lost
  // above 2^24. It needs doubles all the way to the setter; the reader subtracts 20,000,000 before
  // it narrows to float.
  const Case cases[] = {
      {"place", Tween::Move(solid, goal, 1), [&] { return solid->Position(); }, goal * 0.5f, goal},
      {"local x",
       Tween::MoveLocalX(object, 0.3f, 1),
       [&] { return object->LocalPosition(); },
       {0.15f, 0, 0},
       {0.3f, 0, 0}},
      {"scale", Tween::Scale(object, {0, 2, 1}, 1), [&] { return object->LocalScale(); }, {0.5f, 1.5f, 1}, {0, 2, 1}},
      {"the short way round",
       Tween::Rotate(solid, {0, 0, 20}, 1),
       [&] { return solid->LocalEuler(); },
       {0, 0, 5},
       {0, 0, 20}},
      {"colour",
       Tween::Value(light, {1, 1, 1, 1}, {0, 0.2f, 0.4f, 1}, 1, [&](Color color) { light->SetColor(color); }),
       [&] { return Vec3(light->GetColor().r, light->GetColor().g, light->GetColor().b); },
       {0.5f, 0.6f, 0.7f},
       {0, 0.2f, 0.4f}},
      {"alpha", Tween::Fade(image, 0.3f, 1), [&] { return Vec3(image->Color().a); }, Vec3(0.65f), Vec3(0.3f)},
      {"group", Tween::Fade(group, 0, 1), [&] { return Vec3(group->Alpha()); }, Vec3(0.5f), Vec3(0)},
      {"zoom", Tween::Zoom(camera, 20, 1), [&] { return Vec3(camera->Size()); }, Vec3(15), Vec3(20)},
      {"number", Tween::Value(solid, 20'000'001, 20'000'003, 1, [&](double value) { rolled = value; }),
       [&] { return Vec3(static_cast<float>(rolled - 20'000'000)); }, Vec3(2), Vec3(3)},
  };
  for (const Case& c : cases) c.tween.Ease(Ease::Linear).OnDone([this] { ++done; });
  Run(0.5f);
  for (const Case& c : cases) EXPECT_LT(glm::distance(c.read(), c.half), 1e-3f) << c.name;
  EXPECT_EQ(done, 0);
  Run(0.5f);
  for (const Case& c : cases) {
    // Compares the text, not the pointers. The rotation alone is allowed a small error at the end;
    // the others must land exactly on their goal.
    const float hair = c.name == std::string("the short way round") ? 1e-3f : 0;
    EXPECT_LE(glm::distance(c.read(), c.end), hair) << c.name;
  }
  EXPECT_EQ(done, static_cast<int>(std::size(cases)));
  // Half a second past the end, to show that no OnDone runs a second time.
  Run(0.5f);
  EXPECT_EQ(done, static_cast<int>(std::size(cases)));
}

TEST_F(TweenTest, TurnsAndLooks) {
  Tween::Turn(object, {0, 0, 360}, 1).Ease(Ease::Linear).Loops(-1);
  Ref<Object> head = NewObject("head");
  Tween::LookAt(head, {5, 0, 0}, 0.1f);
  Run(0.5f);
  EXPECT_NEAR(object->LocalEuler().z, 180, 0.01f);
  EXPECT_LT(glm::distance(head->Forward(), kRight), 1e-4f);
  // 1.25 s in all: one full turn and a quarter of the next, hence 90 degrees.
  Run(0.75f);
  EXPECT_NEAR(object->LocalEuler().z, 90, 0.1f);
}

TEST_F(TweenTest, LoopsGoOnWhileTheObjectIsHidden) {
  Ref<Object> other = NewObject("other");
  Tween::MoveLocalY(other, 4, 0.5f).Ease(Ease::Linear).Loops(2, Loop::YoYo).OnDone([this] { ++done; });
  Tween::MoveLocalX(object, -6, 0.3f).Ease(Ease::Linear).Loops(-1, Loop::YoYo).OnDone([this] { ++done; });
  object->SetActive(false);
  // The endless one needs 0.3 s a trip: at 0.45 s it is half way back from -6, and at 0.75 s half
  // way out again, so both reads give -3.
  Run(0.45f);
  EXPECT_NEAR(object->LocalPosition().x, -3, 0.01f);
  // The trip to 4 took 0.5 s and counts as one loop; 0.25 s into the way back leaves 2.
  Run(0.3f);
  EXPECT_NEAR(object->LocalPosition().x, -3, 0.01f);
  EXPECT_NEAR(other->LocalPosition().y, 2, 0.01f);
  Run(0.25f);
  EXPECT_EQ(other->LocalPosition().y, 0) << "there and back";
  Run(600);
  EXPECT_EQ(done, 1);
}

TEST_F(TweenTest, StartsFromTheValueFoundAfterItsDelayAndFromTheNextFrameOn) {
  Tween::MoveLocalX(object, 10, 0.5f).Ease(Ease::Linear).Delay(0.5f);
  Run(0.25f);
  object->SetLocalPosition({8, 0, 0});
  // The delay ends at 0.5 s and a quarter second of moving follows: half way from 8 to 10 is 9. A
  // start taken at creation would give 5.
  Run(0.5f);
  EXPECT_NEAR(object->LocalPosition().x, 9, 1e-3f);

  // What opens a panel and slides it in does so before the panel's OnStart, which wants to see the untouched place.
  struct Panel : Component {
    void OnStart() override { found = object()->LocalPosition().x; }
    // A value OnStart cannot find here, so a start that did not run is told from one that found 0.
    float found = -1;
  };
  struct Opener : Component {
    void OnFrame() override {
      if (panel) return;
      panel = NewObject("panel")->Add<Panel>();
      Tween::MoveLocalX(panel->object(), 100, 0.3f);
    }
    Ref<Panel> panel;
  };
  Ref<Opener> opener = object->Add<Opener>();
  Run(0.1f);
  EXPECT_EQ(opener->panel->found, 0);
  EXPECT_GT(opener->panel->object()->LocalPosition().x, 0);
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
  Ref<Object> other = NewObject("other");
  Tween::MoveLocalX(object, 1, 0.5f).OnDone([this] { ++done; });
  Later(image, 0.5f, [this] { ++done; });
  // This one destroys its own target from inside its setter, while the tween is being updated.
  Tween::Value(other, 0, 1, 0.5f, [other](double) { Destroy(other); }).OnDone([this] { ++done; });
  Run(0.25f);
  Destroy(object);
  Run(1);
  EXPECT_EQ(done, 0);
}

TEST_F(TweenTest, CallbacksMayStartKillAndThrow) {
  std::string order;
  const TweenId victim = Later(object, 0.3f, [&] { order += "victim "; });
  Later(object, 0.1f, [] { throw std::runtime_error("a tween's mistake"); });
  Later(object, 0, [&] {
    order += "first ";
    KillTween(victim);
    // A hundred new tweens while the list is being run, so the engine must bear its growth in a
    // callback. They all end together, and the check for a trailing x leaves a single one.
    for (int i = 0; i < 100; ++i) Later(object, 0.2f, [&] { order += order.ends_with("x") ? "" : "x"; });
  });
  Later(image, 0.5f, [&] {
    order += " last";
    // The move to 5 is all that is left on the object; the count leaves out the running timer,
    // which belongs to the image.
    EXPECT_EQ(KillTweens(object), 1);
  });
  Tween::MoveLocalX(object, 5, 1).OnDone([&] { order += "never"; });
  EXPECT_EQ(order, "") << "no length still waits for the next frame";
  Run(2);
  EXPECT_EQ(order, "first x last");
  EXPECT_EQ(KillTweens(object), 0);
}

TEST_F(TweenTest, ScaledOnesStandStillWithTheTime) {
  Time::SetScale(0);
  Tween::MoveLocalX(object, 1, 0.5f);
  // Even a tween of no length has to wait when scaled time stands still.
  Later(object, 0, [this] { ++done; });
  Tween::MoveLocalY(object, 1, 0.5f).Unscaled();
  Run(1);
  EXPECT_EQ(object->LocalPosition(), Vec3(0, 1, 0));
  EXPECT_EQ(done, 0);
}

TEST_F(TweenTest, SequencesRunInOrder) {
  Sequence()
      .Append(Tween::Scale(object, 3, 0.25f))
      .Join(Tween::Fade(image, 0, 0.1f))
      .Append(Tween::ScaleX(object, -1, 0.25f).Ease(Ease::Linear).OnDone([this] { ++done; }));
  Run(0.2f);
  Run(0.05f);
  // The joined fade ends at 0.1 s, yet the next step waits for the longer scale, which ends now.
  EXPECT_EQ(object->LocalScale(), Vec3(3));
  EXPECT_EQ(image->Color().a, 0);
  Run(0.15f);
  // 0.15 of 0.25 s is 0.6 of the way from 3 to -1, which is 0.6. The start is thus the 3 left by
  // the step before, not the 1 from creation.
  EXPECT_NEAR(object->LocalScale().x, 0.6f, 1e-3f);
  Run(0.1f);
  EXPECT_EQ(object->LocalScale(), Vec3(-1, 3, 3));
  EXPECT_EQ(done, 1);
}

TEST_F(TweenTest, PunchesComeToRestWhereTheFirstOneStarted) {
  float widest = 0;
  for (int punch = 0; punch < 5; ++punch) {
    Tween::PunchScale(object, {0.2f, 0.2f, 0}, 0.5f, 20, 1);
    // 0.07 s of a punch that lasts 0.5 s, so each later punch begins while the one before still
    // swings. Taking that swollen scale as the resting one would add up beyond 1.2.
    for (int frame = 0; frame < 7; ++frame) {
      Engine::Frame(0.01f);
      widest = std::max(widest, object->LocalScale().x);
    }
  }
  EXPECT_GT(widest, 1.1f);
  EXPECT_LE(widest, 1.2f);
  Run(1);
  EXPECT_EQ(object->LocalScale(), Vec3(1));
}

}  // namespace
}  // namespace engine
