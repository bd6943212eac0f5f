/*
 * The tests build small object trees, run frames by hand and compare the hooks that fired with an
 * expected list. Probe components append their object's name and the hook to one shared list, and
 * Take hands that list over and empties it, so each expectation covers only what happened since
 * the last one. The fixture starts the engine before it clears the list, so a test begins with no
 * events. The later tests look at copies, destruction, parents and rotations through the objects
 * themselves.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/fields.h"
#include "engine/world.h"

namespace engine {
namespace {

std::vector<std::string> events;

struct Probe : Component {
  void OnCreate() override { Note("create"); }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
  void Fields(engine::Fields& f) override {
    f("label", label);
    f("friend", friend_);
    f("outside", outside);
    f("numbers", numbers);
  }
  // Reads the name at the moment of the hook, so a later SetName doesn't change what was noted.
  // The object must still answer to its name in OnDestroy.
  void Note(const char* hook) { events.push_back(object()->Name() + " " + hook); }

  std::string label;
  Ref<Probe> friend_;
  Ref<Object> outside;
  std::vector<float> numbers;
};

// Fails in two ways: with an exception while it is created, and with a call through an empty Ref
// in a frame.
struct Thrower : Component {
  void OnCreate() override { throw std::runtime_error("create"); }
  void OnFrame() override { Ref<Object>()->SetActive(false); }
};

struct Maker : Component {
  void OnFrame() override {
    // The Ref is empty until the first frame, so one Probe is made, however many frames follow.
    if (!made) made = NewObject("made")->Add<Probe>();
  }
  Ref<Probe> made;
};

class ObjectTest : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Start({});
    events.clear();
  }
  static std::vector<std::string> Take() { return std::exchange(events, {}); }
  using Events = std::vector<std::string>;
};

TEST_F(ObjectTest, HooksRunInOrderAndStartWaitsForTheNextFrame) {
  Ref<Object> original = NewTemplateObject("page");
  original->Add<Probe>();
  NewTemplateObject("row", original)->Add<Probe>();
  EXPECT_EQ(Take(), Events{}) << "a template is not alive";

  Ref<Object> page = Instantiate(original);
  page->SetName("page");
  // The root had its (Clone) name while the hooks ran, before SetName. The child keeps its plain
  // name.
  EXPECT_EQ(Take(), (Events{"page(Clone) create", "page(Clone) enable", "row create", "row enable"}));
  Engine::Frame(0.1f);
  // Each phase goes through all objects before the next phase begins, parents before children.
  EXPECT_EQ(Take(), (Events{"page start", "row start", "page frame", "row frame", "page late", "row late"}));
  Destroy(page);
  EXPECT_FALSE(page);
  // Both objects are disabled before either is destroyed.
  EXPECT_EQ(Take(), (Events{"page disable", "row disable", "page destroy", "row destroy"}));
  Engine::Frame(0.1f);
  EXPECT_EQ(Take(), Events{});
}

TEST_F(ObjectTest, WhatAFrameMakesHasStartedBeforeItIsSeen) {
  NewObject("maker")->Add<Maker>();
  Engine::Frame(0.1f);
  // The Probe is made in the middle of a frame: it still starts in that one, but its first OnFrame
  // and OnLateFrame come with the next.
  EXPECT_EQ(Take(), (Events{"made create", "made enable", "made start"}));
  Engine::Frame(0.1f);
  EXPECT_EQ(Take(), (Events{"made frame", "made late"}));
}

TEST_F(ObjectTest, HiddenObjectsWaitForTheirFirstShowing) {
  Ref<Object> page = NewObject("page");
  // Hidden before the Probe is added, so even OnCreate has to wait.
  page->SetActive(false);
  Ref<Object> row = NewObject("row", page);
  row->Add<Probe>();
  Engine::Frame(0.1f);
  EXPECT_EQ(Take(), Events{});
  // The global Find passes over hidden objects, while a search from the parent reaches them.
  EXPECT_FALSE(Find("row"));
  EXPECT_EQ(page->Find("row"), row);

  page->SetActive(true);
  EXPECT_EQ(Take(), (Events{"row create", "row enable"}));
  page->SetActive(false);
  page->SetActive(true);
  EXPECT_EQ(Take(), (Events{"row disable", "row enable"})) << "created once, started by the next frame";
  Engine::Frame(0.1f);
  EXPECT_EQ(Take(), (Events{"row start", "row frame", "row late"}));
}

TEST_F(ObjectTest, CopiesPointIntoThemselvesAndKeepWhatLiesOutside) {
  Ref<Object> elsewhere = NewObject("elsewhere");
  Ref<Object> page = NewObject("page");
  Ref<Probe> probe = page->Add<Probe>();
  Ref<Probe> row = NewObject("row", page)->Add<Probe>();
  probe->label = "title";
  probe->friend_ = row;
  probe->outside = elsewhere;
  probe->numbers = {1, 2};

  Ref<Probe> copy = Instantiate(page)->Get<Probe>();
  EXPECT_EQ(copy->label, "title");
  EXPECT_EQ(copy->numbers, (std::vector<float>{1, 2}));
  EXPECT_EQ(copy->outside, elsewhere);
  // friend_ pointed into the copied tree, so it has to point at the row of the copy. The reference
  // to elsewhere stays as it was.
  EXPECT_EQ(copy->friend_, copy->object()->Child(0)->Get<Probe>());
  EXPECT_FALSE(copy->friend_ == row);
  EXPECT_EQ(copy->object()->Name(), "page(Clone)");
}

TEST_F(ObjectTest, AFailingHookStopsNobodyElse) {
  // The failing component comes first, so its exceptions would be in the way of the good one.
  NewObject("bad")->Add<Thrower>();
  NewObject("good")->Add<Probe>();
  Engine::Frame(0.1f);
  EXPECT_EQ(Take(), (Events{"good create", "good enable", "good start", "good frame", "good late"}));
}

TEST_F(ObjectTest, DestroyedAtOnceForEveryone) {
  Ref<Object> parent = NewObject("parent");
  Ref<Object> child = NewObject("child", parent);
  Ref<Probe> probe = child->Add<Probe>();
  Destroy(child);
  EXPECT_EQ(parent->ChildCount(), 0);
  EXPECT_FALSE(probe);
  EXPECT_FALSE(Find("child"));
  EXPECT_THROW(child->Name(), MissingObject);
  // Destroying what is already gone is allowed and does nothing.
  Destroy(child);

  Destroy(parent, 0.25f);
  // Two frames make 0.2 s, less than the delay of 0.25 s; the third makes 0.3 s.
  for (int i = 0; i < 2; ++i) Engine::Frame(0.1f);
  EXPECT_TRUE(parent);
  Engine::Frame(0.1f);
  EXPECT_FALSE(parent);
}

TEST_F(ObjectTest, ANewParentKeepsThePlaceOrTheNumbers) {
  Ref<Object> parent = NewObject("parent");
  parent->SetPosition({10, 0, 0});
  parent->SetEuler({0, 90, 0});
  parent->SetLocalScale(Vec3(2));
  struct Case {
    Keep keep;
    Vec3 world;
  };
  // With Keep::Local the numbers (1, 2, 3) are doubled to (2, 4, 6), turned by 90 degrees to (6,
  // 4, -2) and moved by 10 to (16, 4, -2).
  for (const Case& c : {Case{Keep::World, {1, 2, 3}}, {Keep::Local, {16, 4, -2}}}) {
    Ref<Object> child = NewObject("child");
    child->SetPosition({1, 2, 3});
    child->SetParent(parent, c.keep);
    EXPECT_LT(glm::distance(child->Position(), c.world), 1e-4f) << static_cast<int>(c.keep);
    parent->Translate({0, 1, 0});
    EXPECT_LT(glm::distance(child->Position(), c.world + kUp), 1e-4f) << "follows its parent";
    // Both cases share the parent, so it goes back to its place.
    parent->Translate({0, -1, 0});
  }
}

TEST_F(ObjectTest, AnglesSurviveTheWayThroughARotation) {
  // Angles come back between 0 and 360, so 359 must not turn into -1. At a pitch of 90 yaw and
  // roll turn about the same axis, and the roll is expected to be 0.
  for (Vec3 degrees : {Vec3{0, 0, 0}, {10, 200, 30}, {90, 45, 0}, {0, 359, 0}, {300, 10, 350}}) {
    EXPECT_LT(glm::distance(ToEuler(FromEuler(degrees)), degrees), 0.05f) << degrees.x << " " << degrees.y;
  }

  Ref<Object> object = NewObject("object");
  object->LookAt({5, 0, 0});
  EXPECT_LT(glm::distance(object->Forward(), kRight), 1e-5f);
  EXPECT_LT(glm::distance(object->Right(), -kForward), 1e-5f);
}

}  // namespace
}  // namespace engine
