#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/drawing/light.h"
#include "engine/names.h"

namespace {

constexpr float kDark = 0.4f, kDay = 0.9f;  // of the sun: a black sky, a bright one

}  // namespace

// What the camera sees behind the map takes the light of the sun.
class SkyColor final : public Component {
 public:
  void OnStart() override {
    if (const Ref<Object> sun = Find("Sun")) sun_ = sun->Get<engine::Light>();
    day_ = Get<engine::Camera>()->Background();
  }
  void OnFrame() override {
    if (!sun_) return;
    const engine::Color sun = sun_->GetColor();
    const float light = std::clamp(((sun.r + sun.g + sun.b) / 3 - kDark) / (kDay - kDark), 0.0f, 1.0f);
    Get<engine::Camera>()->SetBackground({day_.r * light, day_.g * light, day_.b * light, day_.a});
  }

 private:
  Ref<engine::Light> sun_;
  engine::Color day_;
};
ENGINE_COMPONENT(SkyColor);
