/*
 * Keeps a countdown placed over a building site in the world. The text reads the seconds left
 * through BuildingSecondsLeft, while Follow moves the clock each late frame and removes it when
 * the site is missing or the time is up.
 */
#include <fmt/format.h>

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/ui.h"
#include "facilities/building_time.h"
#include "player/global_data_manater.h"
#include "player/region_data.h"
#include "ui/page.h"

int BuildingSecondsLeft(const std::string& area) {
  const auto region = Player().GetRegion(area);
  return region ? std::max(0, static_cast<int>(region->SurplusBuildTime)) : 0;
}

std::string ClockText(int seconds) {
  // 3725 seconds give 01:02:05; hours are not wrapped, so 100 hours show as 100:00:00.
  return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

// The clock over a building site. Given: the area.
class SuperpositionEarnings final : public Page {
 public:
  void OnStart() override {
    area_ = Given<std::string>(0);
    site_ = Find(area_ + "|Building");
    LiveText("sumText", [area = area_] { return ClockText(BuildingSecondsLeft(area)); });
    Follow();
  }
  void OnLateFrame() override { Follow(); }

 private:
  void Follow() {
    // Returns at once, because the lines below need the site.
    if (!site_ || BuildingSecondsLeft(area_) < 1) return Destroy(object());
    const Ref<Object> anchor = site_->Find("TextPoint");
    const Vec3 screen = engine::Camera::Main()->WorldToScreen((anchor ? anchor : site_)->Position());
    object()->SetLocalPosition(
        {engine::Canvas::ScreenToLocal(Vec2(screen), object()->Parent()->Get<engine::Rect>()), 0});
  }

  std::string area_;
  Ref<Object> site_;
};
ENGINE_COMPONENT(SuperpositionEarnings);
