/*
 * Brings guests onto the map and clears them away again. Two streams, advanced in OnFrame, send
 * ordinary groups and companies of friends, while tasks add vampires and the guests of a returning
 * player. All of them pass through Make, which creates the character, enters it in custom_list_
 * and starts its visit. When a guest reports that it has left, OnLeft takes it off that list,
 * sends its car away and releases it. OnCreate must run before OnMapReady, since PlanCompanies
 * uses the STAY_TIME set there.
 */
#include "guests/director/guest_director.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/random.h"
#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/lessons.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/extension_string.h"
#include "guests/data_scene_manager.h"
#include "guests/vehicles/car_base.h"
#include "guests/vehicles/vehicle_kind.h"
#include "guests/visits/custom_base.h"
#include "guests/visits/custom_companion_action.h"
#include "player/kinds/npc_infos.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(GuestDirector);

namespace {

using Area = DataAreaManager::RegionId;

constexpr float kFirstGroup = 3;     // seconds after the map was entered
constexpr float kBetweenGuests = 1;  // seconds, of one group
constexpr float kVampireSeconds = 10;
constexpr int kFollowers = 2;

const char* BehaviourOf(CustomType kind) {
  switch (kind) {
    case CustomType::vipGambler:
      return "CustomVIPAction";
    case CustomType::luxuryGambler:
      return "CustomLuxuryAction";
    case CustomType::guideGambler:
      return "CustomGuideAction";
    case CustomType::companionGambler:
    case CustomType::companionVisitTurist:
      return "CustomCompanionAction";
    case CustomType::vampire:
      return "CVampireShowAction";
    default:
      return "CustomBase";
  }
}

// Guides and companions look like anybody else.
bool Suits(const NPCInfos& who, CustomType kind) {
  // A guide or companion may also be drawn from the normal gamblers; the other kinds,
  // companionVisitTurist included, need a template of their own.
  const bool ordinary = kind == CustomType::guideGambler || kind == CustomType::companionGambler;
  return who.customType == kind || (ordinary && who.customType == CustomType::normalGambler);
}

}  // namespace

void GuestDirector::OnCreate() {
  DataNPCManager::Init();
  Parameters::FIRST_CALLSERVICE = engine::Settings::Text(Define::SettingsKey::First_CallService) == "True";
  Parameters::CREATE_INTERVAL = DataSceneManager::GetCustomerTime();
  Parameters::STAY_TIME = DataSceneManager::GetTimeLimit();
  On("Msg_UpdateCurrentCapacity",
     [this](const Values& args) { OnCapacity(args.at(0).As<int>(), args.at(1).As<bool>()); });
  On("Msg_LingerGuestLeave", [this](const Values&) {
    // Walks over a copy, because a guest that leaves is erased from custom_list_ in OnLeft, which
    // would break a loop over the map itself.
    for (const auto& [id, guest] : std::map(custom_list_))
      if (guest) guest->SetLingerGuestLeave();
  });
  On("Msg_InviteVampires", [this](const Values&) { InviteVampires(); });
  DelegeteManager::AddEventListener(CSExtensions::EnumToString(NPCType::custom), {this, &GuestDirector::OnLeft});
}

void GuestDirector::OnMapReady() {
  just_entered_ = !Lessons::IsTutorial;
  groups_.Every(DataSceneManager::GetCustomerTime());
  // Has to follow Every, because FirstIn counts back from the interval: with 20 seconds the stream
  // starts at 17 and is due once 3 more have passed.
  groups_.FirstIn(kFirstGroup);
  PlanCompanies();
  companies_.FirstIn(kFirstGroup);
  if (PointManager::IsOpen(Area::altar_area)) StartTask(show_, AltarAreaAction());
}

// The more private rooms there are, the more friends come.
void GuestDirector::PlanCompanies() {
  const int rooms = PointManager::GetVipRoomOpenCount();
  // With a STAY_TIME of 100 and 2 rooms a company comes every 40 seconds. Without rooms the
  // interval is 0, which stops the stream and also avoids dividing by 0.
  companies_.Every(rooms > 0 ? Parameters::STAY_TIME * 0.8f / static_cast<float>(rooms) : 0);
}

void GuestDirector::OnRegionBuilt(const std::string& region) {
  if (DataAreaManager::IsPlayVipRoomArea(region)) {
    PlanCompanies();
    // The exchange yields false just once, so the first private room finished brings a company at
    // the next frame that is open; later ones only change the interval.
    if (!std::exchange(is_first_vip_room_, true)) companies_.FirstIn(0);
  }
  if (region.find(Area::altar_area) != region.npos) StartTask(show_, AltarAreaAction());
}

void GuestDirector::OnFrame() {
  // While closed, neither stream moves on, so no guests pile up for the opening.
  if (!Manager().Open()) return;
  if (companies_.Next(Time::Delta())) FormTheCompany();
  if (groups_.Next(Time::Delta())) SendGroup();
}

void GuestDirector::SendGroup() {
  const int number = GroupSize(DataSceneManager::GetCustomerNum());
  if (number >= 0)
    EntranceOneByOne(CustomType::normalGambler,
                     PointManager::GetMovePointTran(Area::born_area, NPCPointType::BornPoint, false), number);
}

// One leads, the others go along; they meet at the way in.
void GuestDirector::FormTheCompany() {
  const Ref<Object> point = PointManager::GetMovePointTran(Area::born_area, NPCPointType::BornPoint, false);
  const Ref<CustomBase> leader = Entrance(CustomType::companionGambler, point);
  for (int follower = 0; leader && follower < kFollowers; ++follower)
    if (const Ref<CustomBase> guest = Entrance(CustomType::companionGambler, point))
      leader->Get<CustomCompanionAction>()->AddFollower(guest->Get<CustomCompanionAction>());
}

int GuestDirector::GroupSize(const std::string& range) {
  const size_t line = range.find('_');
  if (line == range.npos) return -1;
  // The upper bound isn't drawn itself, hence the + 1: "2_4" asks for Int(2, 5) and yields 2, 3 or
  // 4.
  return engine::Random::Int(ToInt(range.substr(0, line)), ToInt(range.substr(line + 1)) + 1);
}

void GuestDirector::EntranceOneByOne(CustomType kind, Ref<Object> point, int number, Ref<CarBase> vehicle) {
  StartTask(Arrive(kind, point, number, vehicle));
}

Task GuestDirector::Arrive(CustomType kind, Ref<Object> point, int number, Ref<CarBase> vehicle) {
  const Ref<CustomBase> first = Entrance(kind, point, vehicle ? vehicle->passenger : "");
  if (first) first->SetExclusiveCar(vehicle);
  // Normally OnLeft sends the car off when its guest goes; with no guest that would never happen.
  if (!first && vehicle) vehicle->DriveAway();
  for (int more = 1; more < number; ++more) {
    co_await Seconds(kBetweenGuests);
    Entrance(kind, point);
  }
}

Ref<CustomBase> GuestDirector::Entrance(CustomType kind, Ref<Object> point, const std::string& name) {
  return Make(kind, point, Area::chip_room, false, name);
}

Ref<CustomBase> GuestDirector::Make(CustomType kind, Ref<Object> point, const std::string& region, bool offline,
                                    const std::string& name) {
  const auto who = NPCManager::OneOf(
      [&](const NPCInfos& infos) { return Suits(infos, kind) && (name.empty() || infos.name == name); });
  const Ref<ActionBase> npc = Manager().CreateNPC(who, BehaviourOf(kind), point);
  if (!npc) return nullptr;
  const Ref<CustomBase> guest = npc->Get<CustomBase>();
  // Entered before the visit starts, so that OnLeft can find the guest however soon it leaves.
  custom_list_[guest->GetId()] = guest;
  guest->Entrance(kind, region, offline);
  return guest;
}

void GuestDirector::OnLeft(EventData& data) {
  const auto found = custom_list_.find(data.value1.As<int>());
  if (found == custom_list_.end()) return;
  const Ref<CustomBase> guest = found->second;
  // Off the list first, so a second report of the same id finds nothing.
  custom_list_.erase(found);
  if (!guest) return;
  if (const Ref<CarBase> vehicle = guest->GetExclusiveCar()) {
    if (vehicle->Kind().group == VehicleKind::Group::luxury) Fire("Msg_LuxuryLeave");
    vehicle->DriveAway();
  }
  guest->SetExclusiveCar(nullptr);
  Manager().Release(guest);
}

// Told once the player is here, and whenever an area is finished.
void GuestDirector::OnCapacity(int capacity, bool newUnlock) {
  Parameters::RECEPTION_NUM = capacity;
  // The exchange clears the flag on the first message whatever newUnlock says, so OfflineLogin
  // starts at most once for each entry to the map.
  if (std::exchange(just_entered_, false) && !newUnlock) StartTask(OfflineLogin());
}

// The resort went on while the player was away: half of the house is full.
Task GuestDirector::OfflineLogin() {
  for (int left = Parameters::RECEPTION_NUM / 2; left > 0; --left) {
    const std::string region = DataAreaManager::GetOnePlayGameAreaName();
    // A failed try counts too, so a full house still ends the loop: a capacity of 9 allows 4 tries
    // and at most 4 guests.
    if (region.empty()) continue;
    const Ref<Object> place = PointManager::GetMovePointTran(region, NPCPointType::MovePoint, false);
    if (!place) continue;  // all taken
    Make(CustomType::normalGambler, place, region, true);
    co_await Seconds(0.2f);
  }
}

// They keep the diners company, where other restaurants have hostesses.
void GuestDirector::InviteVampires() {
  // The loop ends when PointManager has no such point left to give; nothing else counts the
  // vampires.
  while (const Ref<Object> place =
             PointManager::GetMovePointTran(Area::restaurant, NPCPointType::SecondStaffPoint, true))
    Entrance(CustomType::vampire, place);
}

Task GuestDirector::AltarAreaAction() {
  for (;;) {
    // Waits first, so the first vampire is due 10 seconds after the task starts, and then another
    // every 10 seconds.
    co_await Seconds(kVampireSeconds);
    Entrance(CustomType::vampire, PointManager::GetMovePointTran(Area::altar_area, NPCPointType::LineUpPoint));
  }
}
