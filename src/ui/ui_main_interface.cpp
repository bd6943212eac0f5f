#include "ui/ui_main_interface.h"

#include "engine/ui/text.h"
#include "frame/number_format.h"

ENGINE_COMPONENT(UiMainInterface);

void UiMainInterface::Fields(engine::Fields& f) { f("hourlyEarningsText", hourlyEarningsText); }

void UiMainInterface::SetFormatOut(Ref<engine::Text> text, float val, bool isReturnsEveryDay) {
  text->SetText(CashText(val, isReturnsEveryDay));
}
