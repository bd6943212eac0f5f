/*
 * Performs long random sequences of engine operations on a pool of objects and checks the whole
 * tree after every step. DoSomething draws one operation; hooks, tasks, tweens, delayed calls and
 * pointer events call it again, so operations run inside one another. Walker components record
 * which hooks they got, and Check compares that record with what the engine says. For each seed
 * the test acts and steps frames, then sets calm, destroys what it knows, stops the engine and
 * compares the number of living walkers with the number from before.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/log.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/physics/physics.h"
#include "engine/scenes.h"
#include "engine/ui.h"
#include "engine/world.h"

// A random walk over everything that code may do to objects, also from within hooks and tasks. Each component watches
// that its hooks come in order; the sanitizers watch the memory.
namespace engine {
namespace {

std::mt19937 random_source(1);
// The limit must be above zero. A plain remainder of mt19937 gives the same numbers with every
// standard library, so a seed that fails can be run again.
int Below(int limit) { return static_cast<int>(random_source() % static_cast<unsigned>(limit)); }
// True once in that many calls on average: Chance(4) in a quarter of them.
bool Chance(int in) { return Below(in) == 0; }

int living = 0;  // walkers whose memory is there
int depth = 0;   // of actions within hooks
// While it is set, hooks and dying Holds start nothing, so the clean-up at the end of a seed makes
// no new objects and leaves the list it walks alone.
bool calm = false;

void DoSomething();

// Cases 20 to 22 of DoSomething add one of these by its ClassInfo, without knowing the type.
const ClassInfo* const kParts[] = {
    &ClassOf<BoxCollider>(), &ClassOf<SphereCollider>(), &ClassOf<CapsuleMover>(), &ClassOf<MeshCollider>(),
    &ClassOf<Animator>(),    &ClassOf<Canvas>(),         &ClassOf<Image>(),        &ClassOf<Text>(),
    &ClassOf<Button>(),      &ClassOf<ScrollView>(),     &ClassOf<Dropdown>(),     &ClassOf<InputField>(),
    &ClassOf<LayoutGroup>(), &ClassOf<Mask>(),           &ClassOf<CutOut>(),       &ClassOf<FadeGroup>(),
};

// Stands in a task or delayed call, and must be gone before the members of its owner are.
struct Holds {
  int* count;
  explicit Holds(int* count) : count(count) { ++*count; }
  // A closure may be copied and every copy runs the destructor, so every copy has to be counted.
  Holds(const Holds& other) : Holds(other.count) {}
  ~Holds() {
    // The count goes down first, because DoSomething may destroy the walker that the counter
    // belongs to.
    --*count;
    if (!calm && Chance(20)) DoSomething();
  }
};

// The three flags follow the hooks: created, then enabled, then started. A hook that comes twice
// or out of turn meets a flag that doesn't fit and fails the test.
struct Walker : Component {
  Walker() { ++living; }
  ~Walker() override {
    EXPECT_EQ(held, 0) << "a task outlived the members of its owner";
    EXPECT_TRUE(Gone());
    --living;
  }

  void OnCreate() override {
    EXPECT_FALSE(created || enabled);
    // Set before Act, which may throw or start actions that bring this walker its next hook. The
    // other hooks keep the same order.
    created = true;
    Act();
  }
  void OnEnable() override {
    EXPECT_TRUE(created && !enabled);
    enabled = true;
    Act();
  }
  void OnStart() override {
    EXPECT_TRUE(enabled && !started);
    started = true;
    Act();
  }
  void OnFixedStep() override { Step(); }
  void OnFrame() override { Step(); }
  void OnLateFrame() override { Step(); }
  void OnDisable() override {
    EXPECT_TRUE(enabled);
    // started stays set, so a walker that is switched off and on again must not get a second
    // OnStart.
    enabled = false;
    Act();
  }
  void OnDestroy() override {
    EXPECT_TRUE(created && !enabled);
    // After this, OnEnable, OnStart, any step or a second OnDestroy would fail its check.
    created = started = false;
    Act();
  }
  void OnChildrenChanged() override {
    EXPECT_TRUE(created);
    if (Chance(4)) Act();
  }
  void OnTriggerEnter(Ref<Collider>) override { Act(); }
  void OnTriggerExit(Ref<Collider>) override { Act(); }
  void Step() {
    EXPECT_TRUE(enabled && started);
    // With the one in four of Act, a step leads to an action about once in 200 calls.
    if (Chance(50)) Act();
  }
  void Act() {
    if (calm || !Chance(4)) return;
    // An action calls hooks and these act again. From depth 4 on a hook starts nothing more, which
    // ends such chains.
    if (depth < 4) DoSomething();
    // One hook in sixteen throws, a quarter of the quarter that gets here. The flags must still be
    // right afterwards.
    if (Chance(4)) throw std::runtime_error("a hook fails");
  }

  Task Wander(int rounds) {
    // Lives in the frame of the coroutine, so the count falls when the task ends, throws or is
    // dropped while it waits.
    const Holds here(&held);
    for (; rounds > 0; --rounds) {
      switch (Below(6)) {
        case 0:
          co_await NextFrame();
          break;
        case 1:
          co_await Seconds(0.05f);
          break;
        case 2:
          co_await EndOfFrame();
          break;
        case 3:
          co_await Until([] { return Chance(3); });
          break;
        case 4:
          // Half the rounds each time, so nesting comes to an end: from 7 at the most 3, 1 and 0.
          co_await Wander(rounds / 2);
          break;
        default:
          DoSomething();
      }
    }
    if (Chance(5)) throw std::runtime_error("a task fails");
  }

  bool created = false, enabled = false, started = false;
  int held = 0;
};

// Entries that died are removed only between the steps of the test. Within an action they are
// still here, so Any may return an empty one.
std::vector<Ref<Object>> known;

// Empty in one of ten calls, to try operations without an object. The second condition also keeps
// Below from a limit of zero.
Ref<Object> Any() { return Chance(10) || known.empty() ? nullptr : known[Below(static_cast<int>(known.size()))]; }

void DoSomething() {
  ++depth;
  const Ref<Object> one = Any(), other = Any();
  const Ref<Walker> walker = one ? one->Get<Walker>() : nullptr;
  const Keep keep = Chance(2) ? Keep::World : Keep::Local;
  try {
    // Operations with several numbers come more often: creating has 2 of the 26, adding a part 3.
    switch (Below(26)) {
      case 0:
      case 1:
        known.push_back(NewObject("object", other));
        known.back()->Add<Walker>();
        break;
      case 2:
        // Copies stop at 150 known objects; cases 0 and 1 go on creating beyond that.
        if (known.size() < 150) known.push_back(Instantiate(one, other, keep));
        break;
      case 3:
        Destroy(one);
        break;
      case 4:
        one->DestroyChildren();
        break;
      case 5:
        Destroy(one, 0.1f);
        break;
      case 6:
        Destroy(Ref<Component>(walker));
        break;
      case 7:
      case 8:
        one->SetActive(Chance(2));
        break;
      case 9:
        one->SetParent(other, keep);
        break;
      case 10:
        one->SetSiblingIndex(Below(5));
        break;
      case 11:
        walker->SetEnabled(Chance(2));
        break;
      case 12:
        one->Add<Walker>();
        break;
      case 13:
        walker->StartTask(walker->Wander(Below(8)));
        break;
      case 14:
        // The closure carries the Holds, so the destructor of the walker notices a delayed call
        // that is still there.
        walker->Later(0.05f, [held = Holds(&walker->held)] { DoSomething(); });
        break;
      case 15:
        walker->StopTasks();
        break;
      case 16:
        Tween::MoveLocal(one, {1, 2, 3}, 0.1f).OnDone([] { DoSomething(); });
        break;
      case 17:
        known.push_back(NewTemplateObject("template", Chance(2) ? other : nullptr));
        known.back()->Add<Walker>();
        break;
      case 18:
        KeepAcrossScenes(one);
        break;
      case 19:
        if (Chance(20)) Scenes::Load("scene");
        break;
      case 20:
      case 21:
      case 22:
        one->Add(*kParts[Below(std::size(kParts))]);
        break;
      case 23:
        one->SetLocalPosition({Below(5), Below(3), Below(5)});
        break;
      case 24:
        one->GetOrAdd<PointerEvents>()->OnDown([](const PointerEvent&) { DoSomething(); });
        break;
      case 25:
        Input::FeedPointer(0, Chance(2), {Below(Screen::Width()), Below(Screen::Height())});
        break;
    }
  } catch (const std::exception&) {  // nobody there, or a child above its parent
  }
  // Comes after the catch, so a failed operation lowers the depth too. Otherwise hooks would fall
  // silent after a few failures.
  --depth;
}

void Check(Ref<Object> object, Ref<Object> parent) {
  ASSERT_TRUE(object);
  EXPECT_EQ(object->Parent(), parent);
  // Active in the scene means that the object and everything above it are active. Going down from
  // the roots, comparing with the parent is enough.
  EXPECT_EQ(object->ActiveInScene(), object->Active() && (!parent || parent->ActiveInScene()));
  for (Ref<Walker> walker : object->GetAll<Walker>()) {
    // enabled is what the hooks said last, the right side is what the engine claims now. They
    // differ if a hook was left out.
    EXPECT_EQ(walker->enabled, object->ActiveInScene() && walker->Enabled());
    EXPECT_EQ(walker->ActiveInScene(), walker->enabled);
    // Between two bools this reads as "if active, then created". A walker on an inactive object
    // may be either.
    EXPECT_GE(walker->created, object->ActiveInScene());
  }
  EXPECT_EQ(object->Position(), parent ? parent->ToWorld(object->LocalPosition()) : object->LocalPosition());
  for (Ref<Object> child : object->Children()) Check(child, object);
}

TEST(WorldStressTest, ObjectsStayWholeWhateverHooksAndTasksDo) {
  SetLogLevel(LogLevel::None);
  const Ref<Object> scene = NewTemplateObject("scene");
  for (int i = 0; i < 5; ++i) NewTemplateObject("root", scene)->Add<Walker>();
  const Asset<SceneAsset> asset = std::make_shared<SceneAsset>("scene", std::make_shared<Template>(scene));
  ShareAsset(asset);
  // Walkers inside templates live on through all seeds, so this number, not zero, is what must be
  // left after each.
  const int in_templates = living;
  for (unsigned seed = 1; seed <= 20 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    random_source.seed(seed);
    calm = false;
    Engine::Start({});
    for (int step = 0; step < 1500 && !testing::Test::HasFailure(); ++step) {
      DoSomething();
      // Every fifth step on average makes some 300 frames, about ten seconds, for each seed.
      // Delays of 0.05 and 0.1 s thus run out amid other actions.
      if (Chance(5)) Engine::Frame(1 / 30.f);
      // Check asserts that its object exists, and Any should mostly find living ones, so the dead
      // go before the next step.
      std::erase_if(known, [](Ref<Object> object) { return !object; });
      for (Ref<Object> root : Roots()) Check(root, nullptr);
    }
    calm = true;
    for (Ref<Object> object : known) Destroy(object);
    Engine::Stop();
    EXPECT_TRUE(Roots().empty());
    EXPECT_EQ(living, in_templates);
  }
}

}  // namespace
}  // namespace engine
