/*
 * Takes a staff member through its shifts: hired for a place, walking there, working, relieved by
 * a colleague, then home or out for good. The stages run through Do(), while two side tasks poll
 * frame by frame: one until the work can be left, one until the colleague is gone. Ways of leaving
 * meet in LeavePlace(), which ends both side tasks, clears the flags and lets the kind put its
 * things back.
 */
#include "staff/employee_base.h"

#include <utility>

#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "staff/staff_director.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"

ENGINE_COMPONENT(EmployeeBase);

using Define::AnimatKey::stationToWalk;
using Define::AnimatKey::toStation;

void EmployeeBase::Employ(EmployeeType kind, WorkType shift, Ref<Object> place, bool present) {
  employee_type_ = kind;
  work_type_ = shift;
  work_point_ = place;
  on_duty_ = working_ = dismissal_ = false;
  regionName = GetWorkRegion();
  PointRecord& record = *place->Get<PointRecord>();
  (shift == WorkType::night ? record.haveNightEmploy : record.haveDayEmploy) = true;
  Init();
  if (!present) return object()->SetActive(false);
  // Puts it on the spot first, so that the walk in ComeToWork() starts at its goal.
  PlaceOn(place);
  OnDuty();
}

std::string EmployeeBase::GetWorkRegion() const {
  return work_point_ ? work_point_->Get<PointRecord>()->regionName : "";
}

void EmployeeBase::OnDuty() {
  if (dismissal_ || on_duty_) return;
  on_duty_ = true;
  announced_ = false;
  object()->SetActive(true);
  Do(ComeToWork());
}

Task EmployeeBase::ComeToWork() {
  Animate(stationToWalk);
  co_await WalkTo(work_point_);
  TurnLike(work_point_);
  Animate(toStation);
  // Stays true after Work() has returned, so a kind that merely strikes a pose still counts as
  // working until LeavePlace().
  working_ = true;
  co_await Work();
}

Task EmployeeBase::Work() { co_return; }

void EmployeeBase::ChangeShifts() {
  // The exchange stands last, so announced_ is set just when the event really goes out: once per
  // walk to work, until OnDuty() clears it.
  if (!on_duty_ || working_ || std::exchange(announced_, true)) return;
  DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), this, false);
}

void EmployeeBase::TakeOverFrom(Ref<EmployeeBase> colleague) {
  colleague->WaitWorkOver();
  if (WaitsForColleague()) StartTask(waiting_, WaitFor(colleague));
}

// Ends as well when the colleague no longer exists, otherwise the newcomer would stand in line
// forever.
Task EmployeeBase::WaitFor(Ref<EmployeeBase> colleague) {
  StandInLine();
  while (colleague && colleague->IsOnDuty()) co_await NextFrame();
  GoOn();
}

void EmployeeBase::WaitWorkOver() {
  if (on_duty_) StartTask(finishing_, FinishAndGo());
}

Task EmployeeBase::FinishAndGo() {
  while (Busy()) co_await NextFrame();
  HandOver();
  Do(GoHome());
}

Task EmployeeBase::GoHome() {
  Animate(stationToWalk);
  co_await WalkTo(bornPoint);
  object()->SetActive(false);
}

void EmployeeBase::Dismissal() {
  if (std::exchange(dismissal_, true)) return;
  PointManager::ResetPointWorkType(work_point_, work_type_);
  // Whoever waits at home for its shift has no work to hand over and no way to walk, so the event
  // goes out at once.
  if (!object()->Active()) return Vanish();
  HandOver();
  Do(GoForGood());
}

Task EmployeeBase::GoForGood() {
  Animate(stationToWalk);
  const Ref<Object> exit = PointManager::GetMovePointTran(DataAreaManager::RegionId::leave_area);
  if (exit) co_await WalkTo(exit);
  Vanish();
}

void EmployeeBase::Vanish() { DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), this, true); }

// The place stays open for a colleague on the way, but not when work there breaks off.
void EmployeeBase::HandOver() {
  // Must be read before LeavePlace(), which clears working_.
  const bool breaks_off = working_ && dismissal_;
  LeavePlace();
  const Ref<StaffDirector> staff = engine::FindFirst<StaffDirector>();
  if (breaks_off || !staff || !staff->OnDutyAt(work_point_)) ClosePlace();
}

void EmployeeBase::LeavePlace() {
  StopTask(finishing_);
  StopTask(waiting_);
  on_duty_ = false;
  // StopWork() runs once, and not at all for a member that was still on its way. OnDisable() may
  // therefore come here again after an ordinary leave.
  if (std::exchange(working_, false)) StopWork();
}

// Rather there at once than never.
void EmployeeBase::ProtectToReset() {
  PlaceOn(endPoint);
  BreastTheYarn();
}

void EmployeeBase::OnDisable() { LeavePlace(); }
