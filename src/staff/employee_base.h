#pragma once

#include <string>

#include "player/kinds/employee_type.h"
#include "player/kinds/work_type.h"
#include "world/characters/action_base.h"

// A member of the staff. It comes to its place for its shift, works there until a colleague of the other shift takes
// over, and waits out of sight for its next one. What it does at its place is up to its kind:
//   Task EBartenderAction::Work() { Hold("glass", true); Animate(AnimatKey::wine_glass); co_return; }
//   void EBartenderAction::StopWork() { Hold("glass", false); }
class EmployeeBase : public ActionBase {
 public:
  // --- the director
  // Right after InitNPC. `present`: it stands at its place and begins to work, else it waits for its shift.
  void Employ(EmployeeType kind, WorkType shift, Ref<Object> place, bool present);
  void OnDuty();        // comes to its place; nothing when it is on duty
  void WaitWorkOver();  // goes home, but finishes first what it can't leave
  void Dismissal();     // goes for good
  // Near its place it sends the event "employee" [this, false]; the director answers with who is still there.
  void TakeOverFrom(Ref<EmployeeBase> colleague);
  // Once it is out and may be used again, it sends "employee" [this, true].

  EmployeeType GetEmployeeType() const { return employee_type_; }
  WorkType GetWorkType() const { return work_type_; }
  Ref<Object> GetWorkPoint() const { return work_point_; }
  std::string GetWorkRegion() const;
  bool IsOnDuty() const { return on_duty_; }    // also on its way to work
  bool GetWorking() const { return working_; }  // is there
  bool Free() const { return working_ && !Busy(); }

  virtual void OnReceiveCustomComing() {}  // a guest has come to it

  void ChangeShifts() override;
  void ProtectToReset() override;
  void OnDisable() override;

 protected:
  // Cut off wherever it waits when the member leaves its place; then StopWork() puts everything back.
  virtual Task Work();
  virtual void StopWork() {}
  virtual void ClosePlace() {}                              // nobody goes on there
  virtual bool Busy() const { return false; }               // with something that it can't leave
  virtual bool WaitsForColleague() const { return false; }  // beside its place, until that is free

 private:
  Task ComeToWork();
  Task GoHome();
  Task GoForGood();
  Task FinishAndGo();
  Task WaitFor(Ref<EmployeeBase> colleague);
  void LeavePlace();
  void HandOver();
  void Vanish();

  EmployeeType employee_type_ = EmployeeType::none;
  WorkType work_type_ = WorkType::daytime;
  Ref<Object> work_point_;
  TaskId finishing_, waiting_;
  bool on_duty_ = false, working_ = false, dismissal_ = false;
  bool announced_ = false;  // to whoever is at its place
};
