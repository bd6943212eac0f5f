#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "spare/body.h"
#include "spare/check_gravity.h"
#include "spare/msg_system.h"
#include "spare/task_state.h"
#include "tests/frame/frame_test.h"

namespace {

Task Count(int* steps, int until) {
  while (*steps < until) {
    ++*steps;
    co_await NextFrame();
  }
}

using SpareParts = FrameTest;

}  // namespace

TEST_F(SpareParts, ATaskPausesStopsAndTellsItsEnd) {
  int steps = 0;
  std::string ends;
  const auto state = TaskState::CreateTask(Count(&steps, 3));
  state->AddFinished([&](bool manual) { ends += manual ? "stopped " : "done "; });
  state->Start();
  EXPECT_EQ(steps, 0);
  Step(0.1f);
  const int before = steps;
  EXPECT_GT(before, 0);
  state->Pause();
  Step(0.5f);
  EXPECT_LE(steps, before + 1);
  EXPECT_EQ(ends, "");
  state->Unpause();
  Step(0.5f);
  EXPECT_EQ(steps, 3);
  EXPECT_EQ(ends, "done ");

  int none = 0;
  const auto stopped = TaskState::CreateTask(Count(&none, 3));
  stopped->AddFinished([&](bool manual) { ends += manual ? "stopped" : "done"; });
  stopped->Start();
  stopped->Stop();
  Step(0.2f);
  EXPECT_EQ(none, 0);
  EXPECT_EQ(ends, "done stopped");
}

TEST_F(SpareParts, AReleasedItemDropsAndRests) {
  const Ref<Object> floor = engine::NewObject("floor"), item = engine::NewObject("item");
  floor->Add<engine::BoxCollider>()->SetSize({20, 1, 20});
  item->SetPosition({1, 4, 1});
  item->Add<engine::BoxCollider>();
  const Ref<CheckGravity> gravity = item->Add<CheckGravity>();
  const Ref<Body> body = item->Get<Body>();
  Step(1);
  EXPECT_EQ(item->Position().y, 4);
  gravity->lastPos = {2, 0, 3};
  body->SetKinematic(false);
  Step(0.8f);
  EXPECT_FALSE(body->Kinematic());
  Step(1.5f);
  EXPECT_TRUE(body->Kinematic());
  EXPECT_NEAR(item->Position().y, 1, 0.05f);
  EXPECT_EQ(item->Position().x, 2);
}

TEST_F(SpareParts, PlainEventsSurviveClearWhenTheyArePersistent) {
  static int calls;
  calls = 0;
  const MsgSystem::Callback count = [](const Values&) { ++calls; };
  for (const char* name : {"kept", "kept", "lost"}) MsgSystem::Add(name, count);
  MsgSystem::MarkAsPersistent("kept");
  MsgSystem::Clear();
  for (const char* name : {"kept", "lost"}) MsgSystem::Dispatch(name);
  EXPECT_EQ(calls, 2);
  MsgSystem::Remove("kept", count);
  MsgSystem::Remove("kept", count);
  EXPECT_THROW(MsgSystem::Remove("kept", count), std::out_of_range);
}
