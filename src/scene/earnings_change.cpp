/*
 * Animates a pop-up in which a gain runs down while the income runs up, then slides it away and
 * destroys it. Run plays CountUp for a gain above 1; with a smaller one the object just goes.
 */
#include <algorithm>
#include <cmath>

#include "engine/motion/tween.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/page.h"
#include "world/scene_helper.h"

using engine::Tween;

namespace {

constexpr int kSteps = 15;
constexpr float kStepSeconds = 1 / 30.f;

float IncomeNow() {
  const auto map = Player().GetCurMapData();
  return map->TotalIncome - map->EmployeePay;
}

}  // namespace

// The pop-up that counts the income a day up to its new value. Given: what it was, and what has come to it.
class EarningsChange final : public Page {
 public:
  void OnStart() override { StartTask(Run(Given<float>(0), Given<float>(1))); }

 private:
  Task Run(float now, float add) {
    if (add > 1) co_await CountUp(now, add);
    // The delay lets the last slide of CountUp, also 0.3 seconds, play out.
    Destroy(object(), 0.3f);
  }

  Task CountUp(float now, float add) {
    const float step = add / kSteps;
    Write(now, add);
    Tween::MoveLocalY(object(), SceneHelper::IsPad() ? 450 : 590, 0.3f);
    co_await Seconds(0.4f);
    while (add > 0) {
      // Read anew at each step, as the income may change during the waits; the sum is held to it.
      const float cap = IncomeNow();
      now = std::min(now + step, cap);
      add -= step;
      if (add < 0) {
        add = 0;
        now = cap;
      }
      if (add > 0) now = std::trunc(now);  // it ends on what the main screen says
      // Cutting the fraction can end the count before kSteps: 20 has a step of 1.33 but goes 18,
      // 16, 14 and reaches 0 after 10 steps.
      add = std::trunc(add);
      Write(now, add);
      co_await Seconds(kStepSeconds);
    }
    Show("AddEarnings", false);
    Tween::MoveLocalY(Named("NowEarnings"), 0, 0.5f);
    co_await Seconds(1.5f);
    Tween::MoveLocalY(object(), 1587, 0.3f);
  }

  void Write(float now, float add) {
    const std::string a_day = UIText("everyDayText");
    Text("NowEarnings", CashText(now, true) + a_day);
    Text("AddEarnings", "+" + CashText(add, true) + a_day);
  }
};
ENGINE_COMPONENT(EarningsChange);
