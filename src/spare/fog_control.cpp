/*
 * Drives the alpha of the fog color toward 1 at or below the fog's height and toward 0 above it.
 * It needs an UnderWaterFog on the same object, which OnEnable looks up before OnFrame uses it.
 */
#include <algorithm>
#include <cmath>

#include "spare/under_water_fog.h"

ENGINE_COMPONENT(UnderWaterFog);

// Switches the fog of its camera on below the water, and off above.
class FogControl final : public Component {
 public:
  void Fields(engine::Fields& f) override {
    f("FadeSpeed", fade_speed_);
    f("Rate", rate_);
  }
  void OnEnable() override {
    if (!fog_) fog_ = Get<UnderWaterFog>();
    if (!Below()) fog_->fogColor.a = 0;
  }
  void OnFrame() override {
    rate_ = std::clamp(rate_ + Time::Delta() / fade_speed_, 0.f, fade_speed_);
    float& strength = fog_->fogColor.a;
    strength =
        Below() ? std::lerp(strength, 1.f, std::min(rate_, 1.f)) : std::lerp(strength, 0.f, std::min(2 * rate_, 1.f));
    // Above the water the fog stays on until its alpha is down to 0.01.
    fog_->SetEnabled(Below() || strength > 0.01f);
  }

 private:
  bool Below() const { return object()->Position().y <= fog_->height; }

  float fade_speed_ = 10, rate_ = 1;
  Ref<UnderWaterFog> fog_;
};
ENGINE_COMPONENT(FogControl);
