/*
 * Keeps the daily counters and clears them when the server's day changes. UpdateDayData first lets
 * CheckDay begin a new day, then hands each counter of the record to UpdateDayCounter. This order
 * matters, as StartDay would otherwise wipe the values just read. Days are whole multiples of
 * 86400 seconds of server time.
 */
#include "player/day_data.h"

#include <algorithm>

#include "engine/log.h"
#include "frame/game_configs.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "rules/day_counter.h"
#include "rules/manager_type.h"

namespace {

constexpr int kSecondsOfDay = 24 * 3600;

int OfThisMap(const std::map<std::string, int>& counts) {
  const auto found = counts.find(GameConfigs::MapId);
  // A map without an entry has a count of 0.
  return found == counts.end() ? 0 : found->second;
}

}  // namespace

int DayData::SmallGameTimes() const { return OfThisMap(SmallgameTimesDic); }
int DayData::MakeUpDifferenceNum() const { return OfThisMap(MakeUpDifferenceDic); }

void DayData::UpdateDayData(const std::string& json) {
  const engine::Json data = JsonText::Parse(json);
  // A record without its time "t" is ignored, since its day could not be told.
  if (!data.is_object() || !data.contains("t")) return;
  const int now = Player().GetCurServerTimeStamp(), time = JsonText::Int(data["t"]);
  const auto log = [](const char* what, const GlobalDataManater::DateTime& date) {
    engine::LogInfo("{}{}-{:02}-{:02} {:02}:{:02}:{:02}", what, date.year, date.month, date.day, date.hour, date.minute,
                    date.second);
  };
  log("daily date1:", Player().GetCurrServerTime());
  log("daily date2:", GlobalDataManater::GetSpecServerTime(time));
  // The later of the two moments counts, so a record that is ahead of the local estimate can begin
  // the new day itself.
  CheckDay(std::max(now, time));
  // A record from before midnight that is read after it holds yesterday's counts, which must not
  // fill the new day. If its time is on day 5000 and now on day 5001, only the check above has an
  // effect.
  if (time / kSecondsOfDay < now / kSecondsOfDay) return;
  const engine::Json counters = data.value("V", engine::Json());
  if (counters.is_object())
    for (const auto& [key, value] : counters.items()) UpdateDayCounter(key, JsonText::Text(value));
}

void DayData::CheckDay(int serverTime) {
  // The day only moves forward: 259300 / 86400 is day 3, 345600 is day 4, and a later call with
  // 259300 changes nothing. After ForgetDay any moment from day 1 on begins a day.
  if (serverTime / kSecondsOfDay <= day_) return;
  day_ = serverTime / kSecondsOfDay;
  StartDay();
}

// PromotionFinishTime keeps its old moment, which CalPromotionTime does not read while
// PromotionTimes is 0.
void DayData::StartDay() {
  ShareTimes = FreeDiamondTimes = FreeLotteryTimes = PayLotteryTimes = 0;
  PromotionTimes = HornKingTimes = getDancingGirlCount = 0;
  PromotionRemainTime = 0;
  IsGetPromotionDiamond = false;
  // None watched yet, so the full number from the table is available again.
  CountFilms(0);
  MakeUpDifferenceDic.clear();
  SmallgameTimesDic.clear();
}

void DayData::UpdateDayCounter(const std::string& key, const std::string& text) {
  // Counters that are simply stored, each key with the member it sets; the keys that need more
  // work are handled in the branches below.
  static const std::map<std::string, int DayData::*> kCounters = {
      {day_counter::kFreeDiamonds, &DayData::FreeDiamondTimes},
      {day_counter::kShares, &DayData::ShareTimes},
      {day_counter::kFreeSpins, &DayData::FreeLotteryTimes},
      {day_counter::kSpinsReady, &DayData::PayLotteryTimes},
      {day_counter::kBoostSteps, &DayData::PromotionTimes},
      {day_counter::kVipVisits, &DayData::getDancingGirlCount},
      {day_counter::kHorns, &DayData::HornKingTimes}};
  const int value = ToInt(text), number = ToInt(key);
  if (const auto counter = kCounters.find(key); counter != kCounters.end()) {
    this->*counter->second = value;
    if (key == day_counter::kFreeSpins) engine::LogInfo("FreeLotteryTimes=================================={}", value);
    if (key == day_counter::kSpinsReady) engine::LogInfo("PayLotteryTimes=================================={}", value);
  } else if (key == day_counter::kFilms) {
    CountFilms(value);
  } else if (key == day_counter::kBoostStart) {
    // The server sends the start; the end is derived from the table's duration, and Plus keeps the
    // sum within an int.
    PromotionFinishTime = Plus(value, Row("ActivityPromo", "1").Int("Duration"));
  } else if (key == day_counter::kBoostGift) {
    IsGetPromotionDiamond = ExtensionString::ToBool01(text);
  } else if (number / 1000 == day_counter::kPriceGaps / 1000) {
    MakeUpDifferenceDic[std::to_string(number % 1000)] = value;
  } else if (number / 1000 == day_counter::kPlayedToday / 1000) {
    SmallgameTimesDic[std::to_string(number % 1000)] = value;
  }
}

void DayData::CountFilms(int watched) {
  // With 5 in the table and 2 watched, 3 remain; more watched than allowed gives a number below 0.
  RemainFreeAdCount = Minus(Row("GeneralManager", RowOf(ManagerType::adType)).Int("value"), watched);
}

void DayData::CalPromotionTime() {
  // Before the first step there is no running time to work out, and PromotionRemainTime stays as
  // it is.
  if (PromotionTimes < 1) return;
  PromotionRemainTime = static_cast<float>(Player().GetSecondsToFinishTime(PromotionFinishTime));
}
