/*
 * Opens each listed page in a fresh game, demands a log without warnings and closes it again.
 * Where the page has a cross, it must be in sight on several screen shapes before the page is
 * closed.
 */
#include "tests/support/pages.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/names.h"
#include "engine/ui.h"
#include "tests/support/game.h"
#include "ui/page.h"
#include "ui/page_frame.h"

using support::Game;

namespace {

class EveryPage : public testing::TestWithParam<std::string> {};
// The page name doubles as the test name, so it must be unique and made of letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(, EveryPage, testing::ValuesIn(support::Pages()), [](const auto& info) { return info.param; });

// On screens from a phone's to a wide one, in pixels.
void ExpectCrossInSight(Game& game, const Ref<Object>& cross) {
  // The last size stays set for the rest of the test.
  for (const Vec2 screen : {Vec2(540, 1200), Vec2(1024, 1366), Vec2(1366, 1024), Vec2(1920, 1080), Vec2(540, 960)}) {
    engine::Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
    engine::Canvas::FollowScreen();
    game.Step(0.1f);
    const Ref<engine::Rect> rect = cross->Get<engine::Rect>();
    // Both opposite corners must be inside, so a cross that is partly cut off fails too.
    const engine::Area area = rect->Area(), whole{Vec2(0), screen};
    EXPECT_TRUE(whole.Contains(engine::Canvas::LocalToScreen(area.min, rect)) &&
                whole.Contains(engine::Canvas::LocalToScreen(area.max, rect)))
        << screen.x << "x" << screen.y;
  }
}

TEST_P(EveryPage, OpensWithNothingMissingAndCloses) {
  Game game;
  game.EnterMap();
  game.Step(5);
  // Pages that opened by themselves would be counted by the checks below. The log is emptied after
  // this, so that complaints from the start aren't blamed on the page.
  for (const Ref<PageFrame>& open : engine::FindAll<PageFrame>()) Destroy(open->object());  // a welcome
  game.TakeLog();
  ASSERT_TRUE(Page::Open(GetParam(), support::GivenTo(GetParam())));
  game.Step(1);
  std::vector<std::string> complaints = game.TakeLog(engine::LogLevel::Warning);
  // A message that nobody hears is no fault of the page under test.
  std::erase_if(complaints, [](const std::string& line) { return line.starts_with("Fire msg: msg has no receiver!"); });
  EXPECT_THAT(complaints, testing::IsEmpty());
  const Ref<PageFrame> frame = PageFrame::Find(GetParam());
  if (const Ref<Object> cross = frame ? frame->Cross() : nullptr) ExpectCrossInSight(game, cross);
  const auto is_cross = [](const Ref<engine::Button>& button) {
    // Matches both "Close" and "close".
    return button->object()->Name().find("lose") != std::string::npos;
  };
  // With such a button in view Escape must do the closing; otherwise the page is closed by name.
  if (std::ranges::any_of(engine::FindAll<engine::Button>(), is_cross)) {
    engine::Input::FeedKey(engine::Key::Escape, true);
    game.Step(0.1f);
    engine::Input::FeedKey(engine::Key::Escape, false);
  } else {
    Page::Close(GetParam());
  }
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen(GetParam()));
  EXPECT_EQ(PageFrame::OpenCode(), 0);
}

}  // namespace
