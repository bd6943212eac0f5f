#pragma once

#include "staff/employee_base.h"

class CustomBase;

// A hostess. Guests call her to their seat.
class EBunnyGirlAction final : public EmployeeBase {
 public:
  bool Free() const;  // she may be called

  // For a drink or company she comes to the guest's place and then says so (CustomBase::ServerArrive). For the special
  // service she appears beside `guestPoint` and goes with the guest, as a part of it. The guest says when it is over;
  // then she leaves it and walks back to her place.
  void BeginService(Ref<CustomBase> guest, Ref<Object> guestPoint);
  void EndService();
};
