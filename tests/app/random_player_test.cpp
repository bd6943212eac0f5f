#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/input/input.h"
#include "engine/names.h"
#include "engine/outside.h"
#include "engine/ui.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "tests/support/game.h"
#include "ui/page_frame.h"

using support::Game;

namespace {

constexpr float kPlayed = 600;  // seconds of game time

// Somebody who taps whatever is there: mostly buttons, sometimes the map; drags it; and loses the connection at times.
class Child {
 public:
  Child(Game& game, uint32_t seed) : game_(game), chance_(seed) {}

  void Play(float seconds) {
    for (const double end = Time::Real() + seconds; Time::Real() < end;) {
      const int what = Draw(100);
      if (what < 70)
        TapAButton();
      else if (what < 95)
        TapTheMap();
      else if (what < 99)
        Drag();
      else
        LoseTheConnection();
      game_.Step(0.1f + 0.1f * static_cast<float>(Draw(20)));
    }
  }

 private:
  int Draw(int below) { return static_cast<int>(chance_() % below); }
  Vec2 Anywhere() { return {Draw(540), Draw(960)}; }

  void TapAButton() {
    auto buttons = engine::FindAll<engine::Button>();
    std::erase_if(buttons, [](const auto& button) { return button->object()->Name() == "Button_cancle"; });  // the exit
    if (buttons.empty()) return;
    const Ref<engine::Rect> rect = buttons[Draw(static_cast<int>(buttons.size()))]->Get<engine::Rect>();
    Tap(engine::Canvas::LocalToScreen(rect->Area().Center(), rect));
  }
  void TapTheMap() { Tap(Anywhere()); }
  void Tap(Vec2 at) {
    engine::Input::FeedPointer(0, true, at);
    game_.Step(0.04f);
    engine::Input::FeedPointer(0, false, at);
    game_.Step(0.04f);
  }
  void Drag() {
    engine::Input::FeedPointer(0, true, Anywhere());
    for (int i = 0; i < 5; ++i) {
      engine::Input::FeedMove(Anywhere());
      game_.Step(0.04f);
    }
    engine::Input::FeedPointer(0, false, Anywhere());
    game_.Step(0.04f);
  }
  void LoseTheConnection() {
    game_.real().Stop();
    game_.Step(static_cast<float>(Draw(4)));
    game_.real().Start();
  }

  Game& game_;
  std::mt19937 chance_;
};

class RandomPlayer : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(, RandomPlayer, testing::Values("1", "2", "3", "4", "5", "101"));

TEST_P(RandomPlayer, FindsNothingThatBreaks) {
  Game game({.map = GetParam()});
  game.EnterMap();
  Child(game, 7).Play(kPlayed);
  EXPECT_THAT(game.TakeLog(engine::LogLevel::Error), testing::IsEmpty());

  // Whatever is open can be left, and the player has what the server says.
  ASSERT_TRUE(game.Await([] { return engine::Time::Scale() == 1; }));
  for (const Ref<PageFrame>& open : engine::FindAll<PageFrame>()) open->Close();
  ASSERT_TRUE(game.Await([] { return PageFrame::OpenCode() == 0; }));
}

}  // namespace
