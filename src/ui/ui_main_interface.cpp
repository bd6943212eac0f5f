/*
 * Formats the earnings and the clock of the main screen and writes them into its text widgets.
 */
#include "ui/ui_main_interface.h"

#include "engine/ui/text.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"

ENGINE_COMPONENT(UiMainInterface);

void UiMainInterface::Fields(engine::Fields& f) {
  f("hourlyEarningsText", hourlyEarningsText);
  f("timeText", timeText);
}

void UiMainInterface::SetDayEarnings(float val) {
  // Green from zero upwards, red below.
  hourlyEarningsText->SetText(fmt::format("<color={}>{}{}</color>", val >= 0 ? "#5EFF44" : "#FE5252",
                                          CashText(val, true), UIText("everyDayText")));
}

void UiMainInterface::SetAMTime(const std::string& sTime) {
  const int hour = ToInt(sTime.substr(0, 2));
  // Hour 19 gives 30 % 12 + 1 = 7 and PM; 0 and 12 both give 12, with AM and PM. The minutes are
  // what follows the colon at index 2.
  timeText->SetText(fmt::format("{:02}:{}  {}", (hour + 11) % 12 + 1, sTime.substr(3), hour < 12 ? "AM" : "PM"));
}

void UiMainInterface::SetFormatOut(Ref<engine::Text> text, float val, bool isReturnsEveryDay) {
  text->SetText(CashText(val, isReturnsEveryDay));
}
