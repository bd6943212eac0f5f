/*
 * Checks tasks written as coroutines: when they run, wait, fail and end. The Runner's tasks add to
 * its text as they pass certain points, and the tests advance time in frames of 0.1 s and compare
 * that text. Tasks belong to a component, so hiding or destroying its object is part of what is
 * tested.
 */
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/world.h"

namespace engine {
namespace {

struct Runner : Component {
  std::string said;

  // The text is taken by value, because the coroutine goes on after the caller's argument is gone.
  Task Say(std::string text) {
    said += text + "1";
    co_await Seconds(0.3f);
    said += text + "2";
  }
  Task Both() {
    co_await Say("a");
    said += "|";
    try {
      // An exception from an awaited task comes out here, in the task that waits for it.
      co_await Fail();
    } catch (const std::runtime_error& error) {
      said += error.what();
    }
  }
  Task Fail() {
    co_await NextFrame();
    throw std::runtime_error("failed");
  }
  // Writes to a log outside the component, which is gone by the time the test looks.
  Task EndItself(std::string* log) {
    co_await NextFrame();
    Destroy(object());
    *log += "still here";
    // Destroying its object doesn't cut the task off at once: it runs on to this wait and isn't
    // resumed.
    co_await NextFrame();
    *log += ", never";
  }
  Task WaitFor(const bool* ready) {
    co_await Until([ready] { return *ready; });
    said += "ready";
  }
  Task Ask(std::function<bool()> test) { co_await Until(test); }
  Task Real() {
    co_await RealSeconds(0.3f);
    said += "real";
  }
};

class TaskTest : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Start({});
    runner = NewObject("runner")->Add<Runner>();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Engine::Frame(0.1f);
  }
  Ref<Runner> runner;
};

TEST_F(TaskTest, RunsAtOnceToTheFirstWaitAndAwaitsOthers) {
  runner->StartTask(runner->Both());
  EXPECT_EQ(runner->said, "a1");
  Frames(2);
  EXPECT_EQ(runner->said, "a1");
  // The third frame completes the 0.3 s. Both goes on in the same frame and then waits in Fail for
  // the next one.
  Frames(1);
  EXPECT_EQ(runner->said, "a1a2|");
  Frames(1);
  EXPECT_EQ(runner->said, "a1a2|failed");
}

TEST_F(TaskTest, EndsWithItsObject) {
  runner->StartTask(runner->Say("a"));
  runner->Later(0.2f, [this] { runner->said += "later"; });
  runner->object()->SetActive(false);
  runner->StartTask(runner->Say("b"));
  // The delayed call still comes after 0.2 s, although the object is hidden.
  Frames(5);
  runner->object()->SetActive(true);
  Frames(5);
  EXPECT_EQ(runner->said, "a1later") << "hiding ends tasks, not delayed calls, and nothing starts on a hidden object";

  std::string log;
  runner->StartTask(runner->EndItself(&log));
  Frames(3);
  EXPECT_EQ(log, "still here");
  EXPECT_FALSE(runner);
}

TEST_F(TaskTest, StartedAnewInOneFrameItIsAskedOnceAFrame) {
  int asked = 0;
  // The answer is always false, so the task keeps waiting and the counter shows how often it was
  // asked.
  const std::function<bool()> ask = [&asked] { return ++asked < 0; };
  for (int i = 0; i < 3; ++i) {
    runner->StopTasks();
    runner->StartTask(runner->Ask(ask));
  }
  Frames(4);
  // Four frames, four questions: the two stopped tasks leave no waits behind, and starting a task
  // doesn't ask by itself.
  EXPECT_EQ(asked, 4);
}

TEST_F(TaskTest, StandsStillWithTheTimeScaleButForRealTime) {
  bool ready = false;
  Time::SetScale(0);
  runner->StartTask(runner->Say("a"));
  runner->StartTask(runner->Real());
  runner->StartTask(runner->WaitFor(&ready));
  Frames(5);
  EXPECT_EQ(runner->said, "a1real");
  ready = true;
  Time::SetScale(1);
  Frames(1);
  EXPECT_EQ(runner->said, "a1realready");
  const TaskId id = runner->StartTask(runner->Say("b"));
  runner->StopTask(id);
  Frames(5);
  // b was stopped after its first part, while a finishes the wait that had stood still.
  EXPECT_EQ(runner->said, "a1realreadyb1a2");
}

}  // namespace
}  // namespace engine
