/*
 * Tips rise and vanish on real time, even with game time stopped, and one tip object is used again
 * for the next text.
 */
#include "ui/text_tips.h"

#include <gtest/gtest.h>

#include "frame/buses/msg_dispatcher.h"
#include "tests/support/game.h"

using support::Game;

namespace {

constexpr const char* kTip = "Text_tips(Clone)";

void Tell(const std::string& text) { Fire("Msg_Tips", {text}); }

TEST(TextTips, RiseAndGoWhileTheGameStands) {
  Game game;
  game.EnterMap();
  Time::SetScale(0);
  Tell("");
  EXPECT_FALSE(Find(kTip));
  Tell("one");
  const Ref<Object> tip = Find(kTip);
  ASSERT_TRUE(tip);
  EXPECT_EQ(tip->LocalPosition().y, 0);
  game.Step(1);
  EXPECT_EQ(tip->LocalPosition().y, 100);
  // At 1.3 s the second tip still shows, so its time didn't continue from the first.
  Tell("two");  // begins its own second
  game.Step(1.3f);
  EXPECT_EQ(Game::Text(kTip), "two");
  game.Step(1);
  EXPECT_FALSE(Find(kTip));
  EXPECT_EQ(tip->LocalPosition().y, 0);
  Tell("three");
  EXPECT_EQ(Game::Text(kTip), "three");
}

}  // namespace
