/*
 * Tests what lies over the game: speech that appears bit by bit, and a spotlight that darkens all
 * but one widget. The spotlight test stops game time first, because the overlay and the pages
 * beneath must work while the game stands.
 */
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/ui.h"
#include "frame/buses/hear.h"
#include "tests/support/game.h"
#include "tutorial/speech.h"
#include "tutorial/spotlight.h"
#include "tutorial/tutorial_manager.h"
#include "ui/find_widget.h"
#include "ui/page.h"

namespace {

using engine::Pointer;
using support::Game;

TEST(Speech, TypesAndNeverShowsHalfATag) {
  const std::string text = "a<color=#112233>客人</color>!";
  // The hidden rest stays in the text as transparent, so the layout doesn't shift. A coloured run
  // counts as one step: 2 reveals the "a" and both characters inside the tag.
  EXPECT_EQ(RevealText(text, 0), "<color=#00000000>a客人!</color>");
  EXPECT_EQ(RevealText(text, 1), "a<color=#00000000>客人!</color>");
  EXPECT_EQ(RevealText(text, 2), "a<color=#112233>客人</color><color=#00000000>!</color>");
  EXPECT_EQ(RevealText(text, 3), text);
  EXPECT_EQ(RevealText("1 < 2", 3), "1 <<color=#00000000> 2</color>") << "a sign that begins no tag";
}

std::string Hit(const char* widget) {
  const Ref<engine::Rect> rect = FindWidget(widget)->Get<engine::Rect>();
  const auto hit = Pointer::HitAll(engine::Canvas::LocalToScreen(rect->Area().Center(), rect));
  return hit.empty() ? "" : hit.front()->Name();
}

TEST(Spotlight, LeavesOneThingToTapAndFollowsIt) {
  Game game;
  game.EnterMap();
  game.Step(1);
  Time::SetScale(0);
  // The first name that can be found is lit. No closeBtn exists yet, so TaskButton is; its page
  // then brings a closeBtn to light.
  Spotlight::On({"closeBtn", "TaskButton"});
  game.Step(0.1f);
  EXPECT_EQ(Hit("StoreButton"), "Dark");
  EXPECT_TRUE(TutorialManager::IsShowingFinger());
  game.Tap("TaskButton");
  game.Step(1);
  EXPECT_TRUE(Page::IsOpen("taskmanagement"));
  EXPECT_EQ(Hit("SettingButton"), "Dark");
  EXPECT_FALSE(Spotlight::Useless());
  game.Tap("closeBtn");
  game.Step(1);
  Spotlight::On({"closeBtn"});
  EXPECT_TRUE(game.Await(Spotlight::Useless, 5)) << "it isn't there";
  Spotlight::Off();
  EXPECT_EQ(Hit("StoreButton"), "StoreButton");
  EXPECT_FALSE(TutorialManager::IsShowingFinger());
}

}  // namespace
