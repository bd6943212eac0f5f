/*
 * Sends rewards flying to their counters and decides what number the counters show meanwhile.
 * FlyReward starts a pooled effect and tells MoneyCounters to expect it; the landing calls Land,
 * which plays the sound and releases the held-back gain through TakeIn, and from there the shown
 * number rolls up. OnFrame releases a gain itself once its wait has run out, so a flight that
 * never lands cannot hide it for good.
 */
#include "ui/main_screen/money.h"

#include <algorithm>
#include <array>
#include <string>

#include "engine/object.h"
#include "frame/copy.h"
#include "frame/object_pool_manager.h"
#include "frame/sound/audio_mannager.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/main_screen/effect_management.h"
#include "ui/main_screen/money_counters.h"

ENGINE_COMPONENT(MoneyCounters);

namespace {

constexpr double kRollSeconds = 0.5;
constexpr float kLongestFlight = 1.5f;  // seconds; a gain that nothing brings in by then just shows

struct Look {
  const char* counter;  // on the main screen
  const char* effects;  // their names hold this word
  const char* sound;
};
constexpr Look kLooks[] = {
    // in the order of Money
    {"greenBackSumText", "qian", "get_money_sound"},
    {"diamondSumText", "zuanshi", "get_diamond_sound"},
    {"goldText", "jintiao", "get_gold_sound"},
};

// For cash and "baokai" this looks up "EFF_shouyi_qian_baokai".
Ref<Object> Effect(Money money, const char* part) {
  return Original(std::string("EFF_shouyi_") + kLooks[static_cast<int>(money)].effects + "_" + part);
}

}  // namespace

Money TaskMoney(int type) { return type == 1 ? Money::Diamonds : type == 3 ? Money::Gold : Money::Cash; }
Money RewardMoney(int type) { return type == 3 ? Money::Diamonds : type == 2 ? Money::Gold : Money::Cash; }

void FlyReward(Money money, Ref<Object> from, Ref<Object> to) {
  const int kind = static_cast<int>(money);
  const Ref<Object> canvas = Find("Canvas"),
                    flight = ObjectPoolManager::Instance().GetObject("EffectInit" + std::to_string(kind));
  if (const Ref<Object> counter = to ? nullptr : Find(kLooks[kind].counter)) to = counter->Parent()->Find("ico");
  if (!canvas || !to || !flight) return;  // the gain shows by itself
  // Comes after the checks, so a flight that cannot start does not prolong the wait.
  if (MoneyCounters::instance) MoneyCounters::instance->Expect(money, kLongestFlight);
  const Ref<EffectManagement> effects = flight->Get<EffectManagement>();
  effects->effectType = kind;
  effects->GameEffectInit({Effect(money, "baokai"), Effect(money, "lujing"), Effect(money, "baodian")}, canvas,
                          to->Position(), from ? from->Position() : Vec3(0));
}

void HoldReward(Money money, float seconds) {
  if (MoneyCounters::instance) MoneyCounters::instance->Expect(money, seconds);
}

double ShownMoney(Money money) {
  return MoneyCounters::instance ? MoneyCounters::instance->Shown(money) : MoneyCounters::Owned(money);
}

void MoneyCounters::OnCreate() {
  instance = this;
  // Left at 0, this time would make a gain that is already held at the first frame look overdue.
  for (Counter& counter : counters_) counter.held_since = Time::Now();
}

// No flight lands any more: what is still held back for one shows at once.
void MoneyCounters::OnDestroy() {
  for (const auto& map : Player().m_mapDataDic) map->ClearTempCash();
  Player().ClearTempDiamond();
}

double MoneyCounters::Owned(Money money) {
  if (money == Money::Cash) return Player().GetCurMapData()->CashNum;
  return money == Money::Diamonds ? Player().m_diamondNum : Player().m_goldNum;
}

// Gold is never held back, so landing gold only plays its sound.
bool MoneyCounters::Held(Money money) {
  if (money == Money::Cash) return Player().GetCurMapData()->TempCash != 0;
  return money == Money::Diamonds && Player().TempDiamond != 0;
}

double MoneyCounters::Shown(Money money) const {
  const Counter& counter = counters_[static_cast<int>(money)];
  const double part = std::clamp((Time::Now() - counter.rolls_since) / kRollSeconds, 0.0, 1.0);
  const double owned = Owned(money);
  // It rolls up by and by, but what is spent meanwhile is gone at once.
  return part < 1 ? std::min(owned, std::trunc(counter.from + (owned - counter.from) * part)) : owned;
}

void MoneyCounters::Expect(Money money, float seconds) {
  counters_[static_cast<int>(money)].awaited_until = Time::Now() + seconds;
}

void MoneyCounters::Land(Money money) {
  AudioMannager::Instance().PlaySound(kLooks[static_cast<int>(money)].sound);
  TakeIn(money);
}

void MoneyCounters::TakeIn(Money money) {
  if (!Held(money)) return;
  // Must be read before the time is set and the gain released, so that the roll starts from the
  // number now on show, even in the middle of another roll.
  counters_[static_cast<int>(money)].from = Shown(money);
  counters_[static_cast<int>(money)].rolls_since = Time::Now();
  if (money == Money::Cash)
    Player().GetCurMapData()->ClearTempCash();
  else
    Player().ClearTempDiamond();
}

void MoneyCounters::OnFrame() {
  for (const Money money : {Money::Cash, Money::Diamonds}) {
    Counter& counter = counters_[static_cast<int>(money)];
    if (!Held(money)) {
      // Keeps moving while nothing is held, so it marks when the gain came.
      counter.held_since = Time::Now();
    } else if (Time::Now() > std::max(counter.held_since + kLongestFlight, counter.awaited_until)) {
      // The later deadline counts: a gain that comes at second 10, with HoldReward for 3 seconds,
      // waits until 13 and not 11.5.
      TakeIn(money);
    }
  }
}
