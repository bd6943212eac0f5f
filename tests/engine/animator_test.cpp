/*
 * Steps animators by hand and checks which state they are in, how far it has run, which events it
 * sends and how it moves objects. Most tests read a small animation from XML through Play, change
 * parameters, advance time with StepAnimators and compare the text made by Now. Times there are in
 * lengths of the state, not seconds. The last test checks that reading a faulty animation reports
 * its mistakes together.
 */
#include "engine/motion/animator.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/content_text.h"
#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/world.h"

namespace engine {
namespace {

// Several conditions in one when are alternatives. The state sit has none and is reached through
// next, and its clip has another name than the state. The first state is the one shown before a
// parameter is set.
constexpr const char* kGuest = R"(
<animation>
  <state name="stand" when="play=2 play=12" length="2"/>
  <state name="walk" when="play=1"/>
  <state name="sit_down" when="play=3" length="0.5" next="sit"/>
  <state name="sit" clip="Sitting" length="4"/>
  <state name="cheer" when="cheer" length="1" loops="false"/>
</animation>)";

// Notes the event before it throws, so the test can see that a failing listener does not keep the
// others from hearing it.
struct Listener : Component {
  void OnClipEvent(const std::string& method) override {
    heard += method + " ";
    if (method == "Fail") throw std::runtime_error("on purpose");
  }
  // Shared by both listeners of the object, so one event is heard twice. It has to be cleared
  // before each case.
  static inline std::string heard;
};

class AnimatorTest : public testing::Test {
 protected:
  void SetUp() override { Engine::Start({}); }
  void TearDown() override { Engine::Stop(); }

  // Without XML the animator stays without a controller.
  static Ref<Animator> Play(const char* xml) {
    Ref<Animator> animator = NewObject("guest")->Add<Animator>();
    if (xml) animator->SetController(ReadAnimation(xml, "animations/guest.xml"));
    return animator;
  }
  static std::string Now(Ref<Animator> animator) {
    return fmt::format("{} {:.2f}", animator->StateName(), animator->NormalizedTime());
  }
};

TEST_F(AnimatorTest, ParametersAndEndsOfClipsChooseTheState) {
  Ref<Animator> guest = Play(kGuest);
  const auto after = [&](float seconds) {
    StepAnimators(seconds);
    return Now(guest);
  };
  EXPECT_EQ(after(1), "stand 0.50");
  guest->SetInteger("play", 1);
  EXPECT_EQ(after(2.5f), "walk 2.50") << "counts on past 1";
  guest->SetInteger("play", 1);
  EXPECT_EQ(after(0.25f), "walk 2.75") << "the same value again changes nothing";
  guest->SetInteger("play", 3);
  EXPECT_EQ(after(0.25f), "sit_down 0.50");
  // The first 0.25 seconds finish sit_down and the other 2 carry over into sit, which is 4 long: 2
  // / 4 = 0.50.
  EXPECT_EQ(after(2.25f), "sit 0.50");
  guest->SetInteger("play", 12);
  // The state is entered anew, so its time starts from zero: 1 of 2 seconds.
  EXPECT_EQ(after(1), "stand 0.50");
  guest->SetInteger("play", 99);
  EXPECT_EQ(after(1), "stand 1.00") << "a number without a state";
  guest->SetInteger("cheer", 1);
  EXPECT_EQ(after(3), "cheer 1.00") << "plays once";
  guest->SetInteger("cheer", 0);
  // With cheer back at 0, the unknown play number still leads to the first state, begun again: 0.5
  // / 2 = 0.25.
  EXPECT_EQ(after(0.5f), "stand 0.25");
  guest->Play("walk", 0.75f);
  EXPECT_EQ(Now(guest), "walk 0.75");
  guest->Play("swim");
  EXPECT_EQ(Now(guest), "walk 0.75") << "unknown states are left out";
}

TEST_F(AnimatorTest, WithoutAControllerEveryNumberAndNameIsAState) {
  Ref<Animator> prop = Play(nullptr);
  prop->SetInteger("play", 7);
  StepAnimators(1.5f);
  // Such a state counts one round per second, and its name is the number itself.
  EXPECT_EQ(Now(prop), "7 1.50");
  prop->Play("idle");
  EXPECT_EQ(Now(prop), "idle 0.00");
  prop->SetInteger("yaotou", 1);
  EXPECT_EQ(prop->StateName(), "yaotou");
  // Setting a named parameter to 0 leaves its state for the one called 0.
  prop->SetInteger("yaotou", 0);
  EXPECT_EQ(prop->StateName(), "0");
}

TEST_F(AnimatorTest, SwitchedOffItHoldsHiddenItBeginsAnew) {
  Ref<Animator> guest = Play(kGuest);
  guest->SetInteger("play", 1);
  StepAnimators(0.5f);
  // Switching off only stops the clock: 0.5 + 0.25 gives 0.75 and the 5 seconds between are not
  // made up. Hiding the object also resets state and parameters.
  guest->SetEnabled(false);
  StepAnimators(5);
  guest->SetEnabled(true);
  StepAnimators(0.25f);
  EXPECT_EQ(Now(guest), "walk 0.75");
  guest->object()->SetActive(false);
  guest->object()->SetActive(true);
  EXPECT_EQ(Now(guest), "stand 0.00");
  // Setting an unchanged value does nothing, so reaching walk proves that the earlier 1 was
  // dropped.
  guest->SetInteger("play", 1);
  EXPECT_EQ(guest->StateName(), "walk") << "the old value is forgotten too";
}

TEST_F(AnimatorTest, ClipEventsReachTheObjectInEveryRound) {
  Ref<Animator> guest = Play(kGuest);
  guest->object()->Add<Listener>();
  guest->object()->Add<Listener>();
  // Searches by the clip's name, which is the state's name unless the animation gives another.
  const auto clip_named = [&](const char* name) {
    for (const auto& state : guest->Controller()->States())
      if (state.clip->name == name) return state.clip;
    throw std::out_of_range(name);
  };
  clip_named("Sitting")->AddEvent(0.1f, "Eat");
  // The same event at the same time counts once: one pass gives two words, one from each listener,
  // not four.
  clip_named("Sitting")->AddEvent(0.1f, "Eat");
  clip_named("walk")->AddEvent(0, "Fail");
  clip_named("cheer")->AddEvent(1, "End");

  struct Case {
    const char* state;
    std::vector<float> steps;
    const char* heard;
  };
  // A step includes its beginning but not its end. Stopping at 0.1 sends nothing yet; the next
  // step does. Over 4.11 seconds the 4-second clip passes 0.1 twice, for two listeners: four
  // words. A clip that does not loop sends an event at its very end, but only once.
  for (const Case& c : {Case{"sit", {0.1f}, ""},
                        {"sit", {0.05f, 0.06f, 0.1f}, "Eat Eat "},
                        {"sit", {3, 1.05f, 0.04f, 0.02f}, "Eat Eat Eat Eat "},
                        {"walk", {0.5f, 0.5f, 0.1f}, "Fail Fail Fail Fail "},
                        {"cheer", {0.9f, 0.2f, 0.2f}, "End End "}}) {
    SCOPED_TRACE(fmt::format("{} {}", c.state, c.steps.size()));
    Listener::heard.clear();
    guest->Play(c.state);
    for (float step : c.steps) StepAnimators(step);
    EXPECT_EQ(Listener::heard, c.heard);
  }
}

TEST_F(AnimatorTest, ClipsMoveTurnAndScaleParts) {
  Ref<Object> arm = NewObject("arm");
  Ref<Animator> barrier = Play(R"(
    <animation>
      <state name="shut"/>
      <state name="open" when="play=2" length="1" loops="false">
        <turn part="arm" keys="0: 0; 0.5: 0,0,80"/>
        <scale keys="0: 1; 1: 2,1,1"/>
      </state>
    </animation>)");
  // The clip finds its part by name below the animator's object, so the arm must hang there before
  // time is stepped.
  arm->SetParent(barrier->object());
  barrier->SetInteger("play", 2);
  StepAnimators(0.25f);
  // At 0.25 the turn is halfway to its key at 0.5, hence 40 of 80 degrees, and the scale a quarter
  // of the way from 1 to 2.
  EXPECT_NEAR(arm->LocalEuler().z, 40, 1e-3f);
  EXPECT_FLOAT_EQ(barrier->object()->LocalScale().x, 1.25f);
  StepAnimators(10);
  EXPECT_NEAR(arm->LocalEuler().z, 80, 1e-3f);
  arm->SetLocalEuler({});
  StepAnimators(1);
  EXPECT_FLOAT_EQ(arm->LocalEuler().z, 0) << "once it is over others may move the part";
}

TEST_F(AnimatorTest, MistakesInAnAnimationAreToldWithTheirLines) {
  try {
    ReadAnimation(R"(<animation>
  <state name="a" length="0" next="b"/>
  <state name="c" when="play=x"><turn keys="0 1"/><dance/></state>
  <state speed="2"/>
</animation>)",
                  "a.xml");
    FAIL();
  } catch (const ContentError& error) {
    EXPECT_THAT(error.what(),
                testing::AllOf(testing::HasSubstr("a.xml:2: length"), testing::HasSubstr("'b'"),
                               testing::HasSubstr("a.xml:3: when"), testing::HasSubstr("a.xml:3: '0 1'"),
                               testing::HasSubstr("<dance>"), testing::HasSubstr("a.xml:4: <state> has no attribute"),
                               testing::HasSubstr("a.xml:4: a state needs a name")));
  }
}

}  // namespace
}  // namespace engine
