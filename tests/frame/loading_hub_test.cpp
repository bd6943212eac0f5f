/*
 * Tests the overlay that covers a wait: the panel is there at once, its dots follow after a delay,
 * and it hides itself if nobody does so. The fixture builds the panel's template from one dot,
 * provides it under the window's path and only then calls Show, which puts the copy on the canvas.
 */
#include "frame/loading_hub.h"

#include "engine/ui.h"
#include "frame/loading_hub_window.h"
#include "tests/frame/frame_test.h"

namespace {

class Overlay : public FrameTest {
 protected:
  Overlay() {
    engine::NewObject("Canvas")->Add<engine::Canvas>();
    const Ref<Object> panel = engine::NewTemplateObject("LoadingWindow");
    panel->Add<engine::Rect>();
    panel->Add<LoadingHub>();
    const Ref<Object> dot = engine::NewTemplateObject("Image", panel);
    dot->Add<engine::Rect>();
    dot->Add<engine::Image>();
    Provide(GameConfigs::GetUIPath("LoadingWindow"), std::make_shared<Template>(panel));
    window.Show();
    panel_ = Find("Canvas")->Child(0);
  }
  int Dots() const {
    int shown = 0;
    // Asks for the state in the scene, so dots under a hidden parent don't count.
    for (Ref<Object> dot : panel_->Children()) shown += dot->ActiveInScene();
    return shown;
  }
  LoadingHubWindow& window = LoadingHubWindow::Instance();
  Ref<Object> panel_;
};

}  // namespace

TEST_F(Overlay, DotsAppearOnlyForLongWaits) {
  Step(0.7f);
  EXPECT_EQ(Dots(), 0);
  Step(0.2f);
  EXPECT_EQ(Dots(), 8);
  window.Show();
  // One Hide is enough after two calls of Show, and the next Show starts the delay from the
  // beginning.
  window.Hide();
  EXPECT_FALSE(panel_->Active());
  window.Show();
  Step(0.7f);
  EXPECT_EQ(Dots(), 0);
}

TEST_F(Overlay, TheBrightestDotRunsRoundEvenWhileTheGameStandsStill) {
  // With time at scale 0 the dots can move only by unscaled time.
  Time::SetScale(0);
  Step(0.75f);
  const Ref<engine::Image> top = panel_->Child(1)->Get<engine::Image>();
  EXPECT_NEAR(panel_->Child(1)->LocalPosition().y, 50, 0.01f);
  std::vector<int> tenths;
  for (int step = 0; step < 9; ++step) {
    Step(0.1f);
    tenths.push_back(static_cast<int>(std::lround(top->Color().a * 10)));
  }
  // The top dot gains 0.1 of alpha every tenth of a second, from 0.3 to 1.0, and falls back to 0.3
  // at the ninth reading: one round of eight dots.
  EXPECT_EQ(tenths, (std::vector{3, 4, 5, 6, 7, 8, 9, 10, 3}));
}

TEST_F(Overlay, ALostAnswerHidesItAtLast) {
  // The panel gives up between 20.7 and 21 seconds after Show, so these two steps enclose the
  // limit.
  Step(20.7f);
  EXPECT_TRUE(panel_->Active());
  Step(0.3f);
  EXPECT_FALSE(panel_->Active());
  ChangeScene("Second");
  window.Show();  // no canvas there
  EXPECT_FALSE(panel_);
}
