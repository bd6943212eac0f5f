/*
 * Sets the pianist on the place after the walk and starts one lasting motion.
 */
#include "frame/define.h"
#include "staff/employee_base.h"

class EPianistAction final : public EmployeeBase {
 protected:
  Task Work() override {
    co_await Seconds(0.2f);
    PlaceOn(GetWorkPoint());
    Animate(Define::AnimatKey::pianost);
  }
};
ENGINE_COMPONENT(EPianistAction);
