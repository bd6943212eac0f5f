/*
 * Checks how a speech is typed out. Said counts visible characters, not bytes or tags, and puts
 * the rest into a fully transparent colour, so the whole text is there from the start.
 */
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "tests/support/game.h"
#include "tutorial/spotlight.h"
#include "tutorial/speech.h"
#include "ui/find_widget.h"

namespace {

TEST(Speech, TypesAndNeverShowsHalfATag) {
  const std::string text = "a<color=#112233>客人</color>!";
  EXPECT_EQ(Said(text, 0), "<color=#00000000>a客人!</color>");
  EXPECT_EQ(Said(text, 1), "a<color=#00000000>客人!</color>");
  EXPECT_EQ(Said(text, 2), "a<color=#112233>客人</color><color=#00000000>!</color>");
  EXPECT_EQ(Said(text, 3), text);
  EXPECT_EQ(Said("1 < 2", 3), "1 <<color=#00000000> 2</color>") << "a sign that begins no tag";
}

}  // namespace
