/*
 * Counts a rise in earnings into the shown total, then takes the pop-up away. OnStart starts Show
 * as a task that runs over many frames, and Show waits for CountUp before it raises the flag in
 * SceneOffers and destroys the object. A rise of 1 or less skips the counting but still raises the
 * flag. Both numbers must be set before OnStart runs.
 */
#include "world/earnings_change.h"

#include <cmath>

#include "engine/fields.h"
#include "engine/motion/tween.h"
#include "engine/ui/text.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "world/scene_helper.h"
#include "world/scene_offers.h"

ENGINE_COMPONENT(EarningsChange);

using engine::Tween;

namespace {

constexpr int kSteps = 15;

float EarningsNow() {
  const auto map = Player().GetCurMapData();
  return map->TotalIncome - map->EmployeePay;
}

}  // namespace

void EarningsChange::Fields(engine::Fields& f) {
  f("NowEarningsText", now_text_);
  f("AddEarningsText", added_text_);
  f("rectTf", rect_tf_);
}

void EarningsChange::OnStart() { StartTask(Show()); }

Task EarningsChange::Show() {
  if (AddEarnings > 1) co_await CountUp();
  if (SceneOffers::Instance) SceneOffers::Instance->StartChangeEarnings = true;
  // The delay is as long as the last slide in CountUp, which is still running when the task gets
  // here.
  Destroy(object(), 0.3f);
}

Task EarningsChange::CountUp() {
  const float step = AddEarnings / kSteps;
  float now = NowEarnings, add = AddEarnings;
  Write(now, add);
  Tween::MoveLocalY(rect_tf_, SceneHelper::IsPad() ? 450 : 590, 0.3f);
  // Waits a little longer than the 0.3 seconds of the slide, so the numbers start to move when the
  // panel stands still.
  co_await Seconds(0.4f);
  while (add > 0) {
    // Read anew for each step, since frames pass between them; the shown total cannot go above the
    // current value.
    const float cap = EarningsNow();
    now = std::min(now + step, cap);
    add -= step;
    if (add < 0) {
      add = 0;
      now = cap;
    }
    if (add > 0) now = std::trunc(now);  // it ends on what the main screen says
    // Cuts the rest to whole units: 100 with a step of 6.67 shows 93, then 86, then 79.
    add = std::trunc(add);
    Write(now, add);
    co_await NextFrame();
  }
  added_text_->object()->SetActive(false);
  Tween::MoveLocalY(now_text_->object(), 0, 0.5f);
  co_await Seconds(1.5f);
  Tween::MoveLocalY(rect_tf_, 1587, 0.3f);
}

void EarningsChange::Write(float now, float add) {
  const std::string a_day = UIText("everyDayText");
  now_text_->SetText(CashText(now, true) + a_day);
  added_text_->SetText("+" + CashText(add, true) + a_day);
}
