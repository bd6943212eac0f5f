/*
 * Shows characters in a widget and checks that the scene behind the picture is reused for the next
 * character and goes away with the widget. On request it also draws a sheet of nine portraits to
 * look at.
 */
#include "ui/portrait.h"

#include <gtest/gtest.h>

#include "engine/ui.h"
#include "frame/define.h"
#include "tests/support/game.h"
#include "ui/stage.h"

using engine::RawImage;

namespace {

Ref<Object> Widget(const Ref<Object>& parent, Vec2 at, Vec2 size) {
  const auto rect = engine::NewObject("Portrait", parent)->Add<engine::Rect>();
  rect->SetSize(size);
  rect->SetAnchoredPosition(at);
  return rect->object();
}

}  // namespace

TEST(Portrait, ShowsACharacterUntilItsWidgetIsGone) {
  support::Game game;
  game.EnterMap();
  const Ref<Object> widget = Widget(Find("FunctionInterface"), {0, 0}, {300, 420});
  ShowPortrait(widget, "nan_luxury_01");
  const Ref<Stage> stage = widget->Get<Stage>();
  const Ref<Object> scene = stage->Scene();
  ASSERT_TRUE(scene && scene->Find("Figure/nan_luxury_01"));
  EXPECT_TRUE(widget->Get<RawImage>()->Texture());
  ShowPortrait(widget, "nv_vip_01", Define::AnimatKey::dance);
  // The second character must replace the first in the same scene, not stand beside it.
  EXPECT_EQ(scene->Find("Figure")->ChildCount(), 1);
  // An unknown name only has to be survived.
  ShowPortrait(widget, "nobody");
  // Without this variable the sheet is skipped; its value is the picture's file name.
  if (const char* file = std::getenv("PORTRAITS")) {
    int i = 0;
    for (const char* name : {"nan_luxury_01", "nv_luxury_01", "KV1_nan_jingli001", "KV5_nv_chuansuo001", "nan_vip_01",
                             "nv_vip_01", "KV2_saima001", "holmes", "KV1_G_paoche"}) {
      // Three columns by three rows around the middle: i = 5 gives column 1 and row 0, so (330,
      // 0).
      const Vec2 at(static_cast<float>(i % 3 - 1) * 330, static_cast<float>(1 - i / 3) * 440);
      ShowPortrait(Widget(Find("FunctionInterface"), at, i == 7 || i == 2 ? Vec2(300, 300) : Vec2(300, 420)), name,
                   i == 3   ? 15
                   : i == 1 ? 34
                            : 0);
      ++i;
    }
    game.Step(1);
    game.Picture(file);
  }
  Destroy(widget);
  EXPECT_FALSE(scene);
}
