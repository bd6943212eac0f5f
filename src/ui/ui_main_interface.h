#pragma once

#include "engine/names.h"

namespace engine {
class Text;
}

// The main screen of a map.
class UiMainInterface : public Component {
 public:
  Ref<engine::Text> hourlyEarningsText;  // "<color=…>" + earnings of a day + "everyDayText" + "</color>"

  Ref<engine::Text> timeText;  // the game clock

  void SetDayEarnings(float val);                                                       // income less pay
  void SetAMTime(const std::string& sTime);                                             // "19:05" shows as "07:05  PM"
  static void SetFormatOut(Ref<engine::Text> text, float val, bool isReturnsEveryDay);  // see CashText

  void Fields(engine::Fields& f) override;
};
