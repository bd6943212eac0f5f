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
  employeeType = kind;
  workType = shift;
  workPoint = place;
  onDuty = working = dismissal = false;
  regionName = GetWorkRegion();
  PointRecord& record = *place->Get<PointRecord>();
  (shift == WorkType::night ? record.haveNightEmploy : record.haveDayEmploy) = true;
  Init();
  if (!present) return object()->SetActive(false);
  PlaceOn(place);
  OnDuty();
}

std::string EmployeeBase::GetWorkRegion() const { return workPoint ? workPoint->Get<PointRecord>()->regionName : ""; }

void EmployeeBase::OnDuty() {
  if (dismissal || onDuty) return;
  onDuty = true;
  announced = false;
  object()->SetActive(true);
  Do(ComeToWork());
}

Task EmployeeBase::ComeToWork() {
  Animate(stationToWalk);
  co_await WalkTo(workPoint);
  TurnLike(workPoint);
  Animate(toStation);
  working = true;
  co_await Work();
}

Task EmployeeBase::Work() { co_return; }

void EmployeeBase::ChangeShifts() {
  if (!onDuty || working || std::exchange(announced, true)) return;
  DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), this, false);
}

void EmployeeBase::TakeOverFrom(Ref<EmployeeBase> colleague) {
  colleague->WaitWorkOver();
  if (WaitsForColleague()) StartTask(waiting_, WaitFor(colleague));
}

Task EmployeeBase::WaitFor(Ref<EmployeeBase> colleague) {
  StandInLine();
  while (colleague && colleague->IsOnDuty()) co_await NextFrame();
  GoOn();
}

void EmployeeBase::WaitWorkOver() {
  if (onDuty) StartTask(finishing_, FinishAndGo());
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
  if (std::exchange(dismissal, true)) return;
  PointManager::ResetPointWorkType(workPoint, workType);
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
  const bool breaks_off = working && dismissal;
  LeavePlace();
  const Ref<StaffDirector> staff = engine::FindFirst<StaffDirector>();
  if (breaks_off || !staff || !staff->OnDutyAt(workPoint)) ClosePlace();
}

void EmployeeBase::LeavePlace() {
  StopTask(finishing_);
  StopTask(waiting_);
  onDuty = false;
  if (std::exchange(working, false)) StopWork();
}

// Rather there at once than never.
void EmployeeBase::ProtectToReset() {
  PlaceOn(endPoint);
  BreastTheYarn();
}

void EmployeeBase::OnDisable() { LeavePlace(); }
