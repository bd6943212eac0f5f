#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/drawing/light.h"
#include "engine/names.h"
#include "engine/sound/audio_clip.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/buses/msg_listener.h"
#include "frame/game_configs.h"
#include "frame/sound/audio_mannager.h"
#include "player/global_data_manater.h"
#include "player/kinds/work_type.h"

using engine::Color;
using engine::Light;
using Pellmora::Asset::AssetManager;

namespace {

constexpr const char* kActivityMap = "101";  // always night there
constexpr float kSpeed = 1.5f;               // parts of the way to the hour's light a second

// The colour of the sun at some hours; it changes evenly from one to the next.
struct Hour {
  int hour;
  int color;
};
constexpr Hour kHours[] = {{0, 3}, {5, 3}, {6, 0}, {12, 1}, {16, 1}, {18, 2}, {20, 3}, {24, 3}};

Color Mix(Color a, Color b, float share) {
  const auto mix = [share](float from, float to) { return from + (to - from) * share; };
  return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

}  // namespace

// Turns the time of day into light, and tells of day and night.
class Sun final : public Component, public MsgListener {
 public:
  void Fields(engine::Fields& f) override {
    f("m_sunColorArr", sun_colors_);
    f("m_insideLightColorArr", inside_colors_);
  }

  void OnStart() override {
    On("Msg_LoadingMapFinish", [this](const Values&) {
      in_map_ = true;
      day_ = IsDay();
      Fire("Msg_DayNightChange", {day_ ? WorkType::daytime : WorkType::night});
    });
    sun_ = Find("Sun")->Get<Light>();
    if (const Ref<Object> inside = Find("InSideLight")) {
      inside_ = inside->Get<Light>();
      if (Player().IsFirstMap()) inside_->SetLayers(inside_->Layers() | engine::Layers({"Model"}));
    }
    Shine(1);
  }

  void OnFrame() override {
    Shine(1 - std::exp(-kSpeed * Time::Delta()));
    if (!in_map_ || day_ == IsDay()) return;
    day_ = !day_;
    Fire("Msg_DayNightChange", {day_ ? WorkType::daytime : WorkType::night});
    AudioMannager::Instance()._PlaySound(AssetManager::Instance().LoadAsset<engine::AudioClip>(
        GameConfigs::GetAudioPath(day_ ? "morning_sound" : "night_sound")));
  }

 private:
  static bool AlwaysNight() { return Player().m_mapId == kActivityMap; }
  static bool IsDay() { return !AlwaysNight() && Player().m_curHour >= 6 && Player().m_curHour < 18; }

  // Moves the light towards that of the hour; a share of 1 is all the way.
  void Shine(float share) {
    if (AlwaysNight()) return;
    const float hour = static_cast<float>(Player().TotalMinutes()) / GlobalDataManater::MinutesOneHour;
    const auto next =
        std::ranges::find_if(kHours, [hour](const Hour& one) { return static_cast<float>(one.hour) > hour; });
    const Hour last = next[-1];
    const float passed = (hour - static_cast<float>(last.hour)) / static_cast<float>(next->hour - last.hour);
    const Color sun = Mix(sun_colors_.at(last.color), sun_colors_.at(next->color), passed);
    sun_->SetColor(Mix(sun_->GetColor(), sun, share));
    if (inside_) inside_->SetColor(Mix(inside_->GetColor(), inside_colors_.at(IsDay() ? 0 : 1), share));
  }

  std::vector<Color> sun_colors_{
      {1, 0.86f, 0.72f, 1}, {1, 0.98f, 0.92f, 1}, {1, 0.7f, 0.48f, 1}, {0.36f, 0.42f, 0.72f, 1}};  // dawn to night
  std::vector<Color> inside_colors_{{0.35f, 0.35f, 0.35f, 1}, {1, 0.88f, 0.66f, 1}};               // by day, at night
  Ref<Light> sun_, inside_;
  bool in_map_ = false;
  bool day_ = true;
};
ENGINE_COMPONENT(Sun);
