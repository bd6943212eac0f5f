/*
 * Keeps the characters at work in step with the numbers in the player's map data. Messages about
 * hiring, dismissal and finished regions lead to Match, which works out how many of each kind a
 * region should have per shift, dismisses the surplus and places who is missing. Reception then
 * recounts the manned places and sets how many guests the areas serve. A shift change calls the
 * new shift to duty, and OnEmployee lets a member take over from the colleague at the same place.
 * The steps share one list, staff_, and query it through Select.
 */
#include "staff/staff_director.h"

#include <algorithm>

#include "frame/buses/delegete_manager.h"
#include "frame/buses/employ_event.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/kinds/npc_infos.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "rules/manager_type.h"
#include "staff/custom_play_dic.h"
#include "staff/employee_base.h"
#include "staff/game_tables_action.h"
#include "world/camera_controller.h"
#include "world/characters/ai_prefab_load.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/region_reception.h"

ENGINE_COMPONENT(StaffDirector);

using Area = DataAreaManager::RegionId;
using CSExtensions::EnumToString;

namespace {

constexpr float kGlance = 20;        // size of the camera's look at somebody new
constexpr float kBetweenTwo = 0.5f;  // seconds, at a change of shift

struct Behaviour {
  EmployeeType kind;
  const char* name;
};
// Component names for CreateNPC. They must be spelled exactly as the classes are registered,
// EChipAcion included. A kind without a row, such as lifeguard, gets plain EmployeeBase.
constexpr Behaviour kBehaviours[] = {
    {EmployeeType::bunnyGirl, "EBunnyGirlAction"},    {EmployeeType::dealer, "EDealerAction"},
    {EmployeeType::chipMember, "EChipAcion"},         {EmployeeType::chef, "EChifAction"},
    {EmployeeType::bartender, "EBartenderAction"},    {EmployeeType::lobbyManager, "EManagerAction"},
    {EmployeeType::horseracing, "ERacecourseAction"}, {EmployeeType::announcer, "EAnnouncerAction"},
    {EmployeeType::electronic, "EElectronicAction"},  {EmployeeType::pianist, "EPianistAction"},
    {EmployeeType::hotSpring, "EHotSpringAction"},    {EmployeeType::skiResort, "ESkiResortAction"},
};

// Who comes with an area without being hired.
struct Extra {
  const char* region;
  EmployeeType kind;
  NPCPointType place;
  int most;
};
// The last number is an upper limit: placing stops earlier when no place is left. Match looks up a
// single row by region, so a second row for the same region would be ignored.
constexpr Extra kExtras[] = {{Area::service_table, EmployeeType::pianist, NPCPointType::SecondStaffPoint, 1},
                             {Area::game_area, EmployeeType::electronic, NPCPointType::SecondStaffPoint, 10},
                             {Area::racecourse, EmployeeType::horseracing, NPCPointType::StaffPoint, 4}};

// The more of these are at work, the more guests the area serves at a time.
constexpr std::pair<EmployeeType, const char*> kServes[] = {{EmployeeType::chipMember, Area::chip_room},
                                                            {EmployeeType::chef, Area::restaurant},
                                                            {EmployeeType::chef, Area::bbq},
                                                            {EmployeeType::bartender, Area::bar},
                                                            {EmployeeType::lifeguard, Area::swimming_pool},
                                                            {EmployeeType::skiResort, Area::ski_resort},
                                                            {EmployeeType::hotSpring, Area::hot_spring},
                                                            {EmployeeType::shuttleTime, Area::shuttle_time}};

const char* BehaviourOf(EmployeeType kind) {
  const auto found = std::ranges::find(kBehaviours, kind, &Behaviour::kind);
  return found == std::end(kBehaviours) ? "EmployeeBase" : found->name;
}

EmployeeType KindAt(const std::string& region) {
  const std::string kind = DataAreaManager::GetValue("staff_type", region);
  return kind.empty() ? EmployeeType::none : CSExtensions::StringToEnum<EmployeeType>(kind);
}

// The result can be null. Match checks that before it goes on to Place, which relies on it.
std::shared_ptr<RegionData> DataOf(const std::string& region) {
  return Player().GetCurMapData()->Region(DataAreaManager::GetRegionId(region));
}

// The house has a manager of its own, and each general manager that the player owns has a place in the office too.
int Managers() {
  int managers = 1;
  for (const ManagerType manager : kAllManagers) managers += Player().HaveManagerOf(manager);
  return managers;
}

WorkType Other(WorkType shift) { return shift == WorkType::night ? WorkType::daytime : WorkType::night; }

}  // namespace

void StaffDirector::OnCreate() {
  for (const auto& [kind, area] : kServes) RegionReception::SetServed(area, 0);
  On("Msg_updateEmployNum", [this](const Values& args) { Match(args.at(0).ToText(), false); });
  // Leads to the same matching as the message above, but newcomers may get the camera's look.
  On("Msg_employSuccess", [this](const Values& args) { Match(args.at(0).ToText(), true); });
  On("Msg_StaffShift",
     [this](const Values& args) { StartTask(ChangeShifts(args.at(0).ToText(), args.at(1).As<WorkType>())); });
  DelegeteManager::AddEventListener(EnumToString(NPCType::employee), {this, &StaffDirector::OnEmployee});
  DelegeteManager::AddEventListener(EnumToString(EmployEvent::on_employ), {this, &StaffDirector::OnHired});
  DelegeteManager::AddEventListener(EnumToString(EmployEvent::on_dismissal), {this, &StaffDirector::OnHired});
  DelegeteManager::AddEventListener(Define::NPCActionEvent::welcome, {this, &StaffDirector::OnWelcome});
  GameTablesAction::RegisterAction(GameTablesAction::ChipRoom, [this](Ref<Object> guest, bool) { OnChips(guest); });
}

void StaffDirector::OnDestroy() {
  // The chip room handler registered in OnCreate holds a pointer to this part, so it must not be
  // called once the part is gone.
  GameTablesAction::OnDispose();
  CustomPlayDic::RemoveAll();
}

void StaffDirector::OnRegionBuilt(const std::string& region) { Match(region, false); }

void StaffDirector::OnHired(EventData& data) { Match(data.value3.As<std::string>(), true); }

// The shift at work comes first, so that the other one finds its places taken and waits.
void StaffDirector::Match(const std::string& region, bool shown) {
  const std::shared_ptr<RegionData> data = DataOf(region);
  if (!data || !data->Built()) return;
  const EmployeeType kind = KindAt(region);
  const auto extra = std::ranges::find(kExtras, region, &Extra::region);
  const bool vampires = region == Area::restaurant && Player().m_mapId == Define::LevelKey::level_101;
  for (const WorkType shift : {data->CurWorkType(), Other(data->CurWorkType())}) {
    int number = data->CurEmployNum(shift);
    // With 2 hired and one general manager owned, the day shift gets 2 + 2 = 4; the night shift
    // gets only its hired number.
    if (kind == EmployeeType::lobbyManager && shift == WorkType::daytime) number = Plus(number, Managers());
    Match({region, kind, NPCPointType::StaffPoint, shift}, number, shown && kind != EmployeeType::lobbyManager);
    // Ordinary areas also get as many hostesses as they have staff in that shift. Areas with a row
    // in kExtras get those extras instead, and the vampires' restaurant gets neither.
    if (extra == std::end(kExtras) && !vampires)
      Match({region, EmployeeType::bunnyGirl, NPCPointType::SecondStaffPoint, shift}, number, false);
  }
  if (extra != std::end(kExtras)) Match({region, extra->kind, extra->place, WorkType::daytime}, extra->most, false);
  if (vampires && data->CurEmployNum(data->CurWorkType()) > 0) Fire("Msg_InviteVampires");
  Reception();
}

void StaffDirector::Match(const Job& job, int number, bool shown) {
  Staff team = Select([&](const EmployeeBase& member) {
    return member.GetEmployeeType() == job.kind && member.GetWorkType() == job.shift &&
           member.GetWorkRegion() == job.region;
  });
  // Surplus goes from the end, so the latest hired leave first: with 3 there and 1 wanted, the
  // third goes, then the second. A negative number counts as 0. Each is taken off staff_ before
  // Dismissal, so that queries made from then on no longer find it.
  for (; static_cast<int>(team.size()) > std::max(number, 0); team.pop_back()) {
    std::erase(staff_, team.back());
    team.back()->Dismissal();
  }
  // With 1 there and 3 wanted, Place is tried twice. A failure ends the loop, since the next try
  // would be for the very same job.
  for (int missing = Minus(number, static_cast<int>(team.size())); missing > 0; --missing)
    if (!Place(job, shown)) break;
}

// Puts one new member into the scene. False means that no place is left or no character could be
// made; staff_ is then unchanged.
bool StaffDirector::Place(const Job& job, bool shown) {
  const Ref<Object> place = PointManager::GetRoomMovePointsInfo(job.region, job.place, job.shift);
  if (!place) {
    if (job.place == NPCPointType::StaffPoint) LogWarning("{}没有工作的地点", job.region);
    return false;
  }
  const auto who = NPCManager::OneOf([&](const NPCInfos& infos) { return infos.employeeType == job.kind; });
  const Ref<Object> born = PointManager::GetMovePointTran(Area::born_area, NPCPointType::BornPoint, false);
  const Ref<ActionBase> npc = Manager().CreateNPC(who, BehaviourOf(job.kind), born);
  if (!npc) return false;
  const Ref<EmployeeBase> member = npc->Get<EmployeeBase>();
  // Asked before the newcomer joins staff_, or the search could find the newcomer itself.
  const bool free = !OnDutyAt(place);
  staff_.push_back(member);
  member->Employ(job.kind, job.shift, place, free);
  // Somebody else holds the place, but the newcomer's shift is the one that runs, so it is called
  // to duty at once. A newcomer of the other shift waits for ChangeShifts.
  if (!free && job.shift == DataOf(job.region)->CurWorkType()) member->OnDuty();
  if (!free || !shown) return true;
  if (CameraController::Instance) CameraController::Instance->LookEmployer(member->object()->LocalPosition(), kGlance);
  if (const Ref<Object> light = AIPrefabLoad::otherPref[Define::OtherPrefabKey::EFF_chuxian])
    Instantiate(light, member->object());
  return true;
}

// Returns a copy, so callers can hire, dismiss or wait while they go through it. Empty references
// in staff_ are skipped, so tests get a real member.
StaffDirector::Staff StaffDirector::Select(const Test& test) const {
  Staff found;
  std::ranges::copy_if(staff_, std::back_inserter(found),
                       [&](const Ref<EmployeeBase>& member) { return member && test(*member); });
  return found;
}

Ref<EmployeeBase> StaffDirector::OnDutyAt(Ref<Object> place) const {
  const Staff there =
      Select([&](const EmployeeBase& member) { return member.IsOnDuty() && member.GetWorkPoint() == place; });
  return there.empty() ? nullptr : there.front();
}

// Two at one place, while they take over from each other, count once.
void StaffDirector::Reception() const {
  for (const auto& [kind, area] : kServes) {
    const Staff at_work = Select([&, kind = kind](const EmployeeBase& member) {
      // OnDutyAt gives one member per place, and only that one passes; somebody off duty never
      // does. With 2 places manned and a customer number of 3, the area serves 6.
      return member.GetEmployeeType() == kind && OnDutyAt(member.GetWorkPoint()).Get() == &member;
    });
    RegionReception::SetServed(area, static_cast<int>(at_work.size()) * DataAreaManager::GetCustomerNumValue(area));
  }
}

StaffDirector::Staff StaffDirector::FreeHostesses(const std::string& region) const {
  return Select([&](const EmployeeBase& member) {
    return member.GetEmployeeType() == EmployeeType::bunnyGirl && member.Free() && member.GetWorkRegion() == region;
  });
}

void StaffDirector::OnFrame() {
  Parameters::EMPLOY_BUNNYGIRL =
      !Select([](const EmployeeBase& member) { return member.GetEmployeeType() == EmployeeType::bunnyGirl; }).empty();
  Parameters::BUNNYGIRL_RELAX_NUM = static_cast<int>(FreeHostesses(Area::service_table).size());
}

// Those of the old shift stay until somebody comes to their place.
Task StaffDirector::ChangeShifts(std::string region, WorkType shift) {
  // The selection is fixed at the start, but the coroutine pauses between members, so one may be
  // gone by its turn; hence the check. Three members are called at 0, 0.5 and 1 s, and the recount
  // follows at 1.5 s. The region is taken by value because the message's text need not last that
  // long.
  for (const Ref<EmployeeBase>& member : Select([&](const EmployeeBase& member) {
         return member.GetWorkType() == shift && member.GetWorkRegion() == region;
       })) {
    if (member) member->OnDuty();
    co_await Seconds(kBetweenTwo);
  }
  Reception();
}

void StaffDirector::OnEmployee(EventData& data) {
  const Ref<EmployeeBase> member = data.value1.As<Ref<EmployeeBase>>();
  // With value2 true the member is handed back to the manager. Otherwise it relieves whoever else
  // is on duty at its place; it must leave itself out of that search, as it works there too.
  if (data.value2.As<bool>()) return Manager().Release(member);
  for (const Ref<EmployeeBase>& colleague : Select([&](const EmployeeBase& other) {
         return &other != member.Get() && other.IsOnDuty() && other.GetWorkPoint() == member->GetWorkPoint();
       }))
    member->TakeOverFrom(colleague);
}

void StaffDirector::OnWelcome(EventData& data) {
  const std::string goal = data.value1.ToText();  // the guest's
  // It is enough that the goal begins with the region's name: "pool_3" would reach the staff of
  // "pool". Each member decides for itself whether to act; a Greeter, for one, ignores the call
  // while it is busy.
  for (const Ref<EmployeeBase>& member :
       Select([&](const EmployeeBase& member) { return goal.starts_with(member.GetWorkRegion()); }))
    member->OnReceiveCustomComing();
}

// The clerk nearest to the guest hands out the chips.
void StaffDirector::OnChips(Ref<Object> guest) const {
  const Staff clerks = Select([](const EmployeeBase& member) {
    return member.GetEmployeeType() == EmployeeType::chipMember && member.GetWorking();
  });
  // With no clerk at work this is end() and nobody reacts. At equal distance the one hired first
  // is taken.
  const auto nearest = std::ranges::min_element(clerks, {}, [&](const Ref<EmployeeBase>& clerk) {
    return glm::distance(clerk->object()->LocalPosition(), guest->LocalPosition());
  });
  if (nearest != clerks.end()) (*nearest)->OnReceiveCustomComing();
}
