#pragma once

#include "staff/employee_base.h"

class Patron;

// A hostess. Guests call her to their seat.
class EBunnyGirlAction final : public EmployeeBase {
 public:
  // For a drink or company she comes to the guest's place and then says so (Patron::ServerArrive). For the special
  // service she appears beside `guestPoint` and goes with the guest, as a part of it. The guest says when it is over;
  // then she leaves it and walks back to her place.
  void BeginService(Ref<Patron> guest, Ref<Object> guestPoint);
  void EndService();

 protected:
  void StopWork() override;
  bool Busy() const override { return serving_; }
  bool WaitsForColleague() const override { return true; }

 private:
  Task Serve(Ref<Patron> guest);
  Task Accompany(Ref<Patron> guest, Ref<Object> guestPoint);
  Task StayWith(Ref<Patron> guest);
  Task GoBack();
  void LeaveGuest();

  bool serving_ = false;  // from the call until she is back
  Ref<Patron> waiting_;   // whom she hasn't reached yet
  Ref<Object> home_;      // her parent, while she is a part of her guest
};
