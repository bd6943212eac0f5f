#pragma once

#include <map>
#include <string>

// What is counted anew every day.
struct DayData {
  int ShareTimes = 0, FreeDiamondTimes = 0;
  int RemainFreeAdCount = 0;
  int FreeLotteryTimes = 0, PayLotteryTimes = 0;
  bool PayLottery_First = true;  // the first paid turn of the day is not yet taken
  int PromotionTimes = 0, PromotionFinishTime = 0;
  float PromotionRemainTime = 0;
  bool IsGetPromotionDiamond = false;
  int ShowAdTimes = 0;
  int HornKingTimes = 0;
  int getDancingGirlCount = 0;
  std::map<std::string, int> SmallgameTimesDic, MakeUpDifferenceDic;  // by map id

  int SmallGameTimes() const;
  int MakeUpDifferenceNum() const;

  void UpdateDayData(const std::string& json);
  void CalPromotionTime();
  void CheckDay(int serverTime);  // begins a new day when this moment is in one
  void ForgetDay() { day_ = 0; }  // the next check begins one
  void CountFilms(int watched);   // of the free ones

 private:
  void StartDay();
  void UpdateDayCounter(const std::string& key, const std::string& text);

  int day_ = 0;  // of the counters, since 2010
};
