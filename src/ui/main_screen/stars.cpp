/*
 * Lights the stars that the current map's prosperity has earned and fills the bar towards the next
 * one. OnStart loads the thresholds from the tables and shows as many star widgets as there are
 * thresholds. OnFrame compares the prosperity with the last value and, on a change, lights stars,
 * fills the bar and plays the effects.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/ui.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/play_effect.h"
#include "ui/widgets.h"

// The map's stars and the bar that fills towards the next one.
class StarsBar final : public Component, private Widgets {
 public:
  void OnStart() override {
    SetRoot(object());
    const std::string stars = Row("Scene", Player().m_mapId).Text("star_id");
    for (const Row& row : Rows("SceneStar", "star_id", stars)) steps_.push_back(row.Float("need_prosperity"));
    for (int i = 0; i < static_cast<int>(Child("starRt")->ChildCount()); ++i)
      Show(Name(i), i < static_cast<int>(steps_.size()));
  }

  void OnFrame() override {
    const float now = std::trunc(Player().GetCurMapData()->ProsperityNum);
    if (now == prosperity_) return;
    // prosperity_ starts at -1, so the first value seen lights the stars already earned without
    // sound or effect.
    const bool first = std::exchange(prosperity_, now) < 0;
    const auto reached = static_cast<int>(std::ranges::count_if(steps_, [&](float step) { return now >= step; }));
    for (; stars_ < reached; ++stars_) Light(stars_, !first);
    Fill("progressImg", Share());
    if (!first) Flourish();
  }

 private:
  static std::string Name(int star) { return "Star" + std::to_string(star + 1); }

  // From the last star to the next; all of it once there is none left.
  float Share() const {
    if (steps_.empty()) return 0;
    if (stars_ == static_cast<int>(steps_.size())) return prosperity_ / steps_.back();
    // With steps 100 and 300, a prosperity of 150 has one star lit and gives (150 - 100) / (300 -
    // 100) = 0.25. This needs the steps in ascending order.
    const float from = stars_ == 0 ? 0 : steps_[stars_ - 1];
    return (prosperity_ - from) / (steps_[stars_] - from);
  }

  void Light(int star, bool with_effect) {
    Picture(Name(star), "star_on");
    if (!with_effect) return;
    AudioMannager::Instance().PlaySound("ui_get_star");
    PlayEffect("EFF_shengxing", Child("starRt/" + Name(star)), 1);
  }

  void Flourish() {
    const Ref<Object> bar = Child("progressImg");
    const Ref<Object> shine = PlayEffect("UiFlourishAnim", bar, 2);
    if (!shine) return;
    const float width = bar->Get<engine::Rect>()->Size().x;
    // Share can pass 1 beyond the last star, hence the clamp. At width 200 and share 0.25 x is
    // -50.
    shine->SetLocalPosition({width * (std::clamp(Share(), 0.0f, 1.0f) - 0.5f), 0, 0});
  }

  std::vector<float> steps_;  // prosperity that each star asks for
  float prosperity_ = -1;
  int stars_ = 0;
};
ENGINE_COMPONENT(StarsBar);
