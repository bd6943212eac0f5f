/*
 * Checks how long shared things live: a singleton component, the host of running tasks and the
 * objects of a pool. Keeper's object outlasts a scene change, the task host does not, and either
 * is made anew when asked for after its end.
 */
#include "frame/coroutine_manager.h"
#include "frame/mono_singleton.h"
#include "frame/object_pool_manager.h"
#include "tests/frame/frame_test.h"

namespace {

struct Keeper : MonoSingleton<Keeper> {};

// Counts through a pointer, so a number that stands still shows the test that the task has ended.
Task Count(int* steps, int until) {
  while (*steps < until) {
    ++*steps;
    co_await NextFrame();
  }
}

using Lifetime = FrameTest;

}  // namespace

TEST_F(Lifetime, AComponentSingletonLivesOnItsNamedObjectAcrossScenes) {
  const Ref<Object> home = engine::NewObject("Keeper");
  Keeper& keeper = Keeper::Instance();
  // An object that already bears the type's name is taken as the home.
  EXPECT_EQ(keeper.object(), home);
  engine::NewObject("Other")->Add<Keeper>();
  EXPECT_EQ(&Keeper::Instance(), &keeper);

  ChangeScene("Second");
  EXPECT_EQ(keeper.object(), home);
  // No Step may come before the addresses are compared: the old memory lasts until the frame is
  // over, so the new keeper can't take its place.
  Destroy(home);
  EXPECT_EQ(Keeper::Instance().object()->Name(), "Keeper");
  EXPECT_NE(&Keeper::Instance(), &keeper);
}

TEST_F(Lifetime, TheTaskHostEndsWithItsScene) {
  int steps = 0;
  // 1000 is far more than the dozen or so frames of this test, so the count can't stop by being
  // complete.
  CoroutineManager::Instance().StartTask(Count(&steps, 1000));
  const Ref<Object> host = CoroutineManager::Instance().object();
  ChangeScene("Second");
  const int before = steps;
  Step(0.5f);
  EXPECT_EQ(steps, before);
  EXPECT_FALSE(host);
  EXPECT_EQ(CoroutineManager::Instance().object()->Name(), "CoroutineManager");
}

TEST_F(Lifetime, APoolOfOneNeverRunsDry) {
  ObjectPoolManager& pool = ObjectPoolManager::Instance();
  const Ref<Object> smoke = engine::NewTemplateObject("Yanwu");
  pool.Init(smoke, 1, "0");
  // The pool's key is the template's name plus the suffix, "Yanwu0" here. A second Init for the
  // same key adds nothing, so one child remains.
  pool.Init(smoke, 5, "0");
  const Ref<Object> root = Find("ObjectsPool");
  EXPECT_EQ(root->ChildCount(), 1);

  const Ref<Object> first = pool.GetObject("Yanwu0"), second = pool.GetObject("Yanwu0");
  ASSERT_TRUE(first && second);
  EXPECT_NE(first, second);
  EXPECT_TRUE(first->Active());
  EXPECT_EQ(pool.GetObject("Yanwu"), nullptr);

  first->SetParent(engine::NewObject("Guest"));
  pool.Recycle(first);
  EXPECT_FALSE(first->Active());
  EXPECT_EQ(first->Parent(), root);
  // Recycle goes by the object's name, so a renamed one is not taken back and stays active.
  second->SetName("Other");
  pool.Recycle(second);
  EXPECT_TRUE(second->Active());

  pool.Clear();
  EXPECT_EQ(root->ChildCount(), 0);
  EXPECT_EQ(pool.GetObject("Yanwu0"), nullptr);
  Destroy(smoke);
}
