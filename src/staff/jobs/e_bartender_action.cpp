/*
 * Brings out the glass shortly after work begins and puts it away when work stops.
 */
#include "frame/define.h"
#include "staff/employee_base.h"

class EBartenderAction final : public EmployeeBase {
 protected:
  Task Work() override {
    co_await Seconds(0.1f);
    Animate(Define::AnimatKey::wine_glass);
    Hold(kGlass, true);
  }
  // May come before the glass is out.
  void StopWork() override { Hold(kGlass, false); }

 private:
  static constexpr const char* kGlass = "KVX_CT_jiweijiubei";
};
ENGINE_COMPONENT(EBartenderAction);
