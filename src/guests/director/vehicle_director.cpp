/*
 * Three streams time the arrival of ordinary, VIP and luxury vehicles, and OnFrame advances them
 * while the manager is open. Place creates a vehicle and enters it in car_list_ under its id, the
 * one thing its later events carry to name it. On arrival OnCar passes it to LetOff, which lets
 * guests out through GuestDirector; once the vehicle reports itself gone, OnCar erases and
 * releases it. Buses come through Msg_GameRandomEvent, which also carries the player's decision
 * about a VIP.
 */
#include "guests/director/vehicle_director.h"

#include <algorithm>

#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/row.h"
#include "guests/data_scene_manager.h"
#include "guests/director/guest_director.h"
#include "guests/vehicles/car_base.h"
#include "guests/visits/custom_base.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/kinds/npc_infos.h"
#include "rules/cost.h"
#include "world/data_area_manager.h"
#include "world/map_rules.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(VehicleDirector);

namespace {

constexpr float kFirstCar = 3;       // seconds after the map was entered
constexpr float kCoffinSeconds = 6;  // until somebody climbs out

std::string MapId() { return Player().m_mapId; }

// With ads only some are let in a day.
bool VipMayCome() {
  const GlobalDataManater& player = Player();
  // The daily count matters only with ADVersion set; otherwise IsVipEnd alone decides.
  const bool enough = GameConfigs::ADVersion && player.Today->getDancingGirlCount >= Cost(cost::kVipVisits);
  return player.IsVipEnd() && !enough;
}

}  // namespace

void VehicleDirector::OnCreate() {
  On("Msg_TutorialFinish", [this](const Values&) {
    // Loops over a copy: a vehicle that finds no exit point has nothing to wait for in Leave, so
    // OnCar may erase its entry while the loop runs.
    for (const auto& [id, car] : std::map(car_list_)) car->DriveAway();
  });
  On("Msg_GameRandomEvent",
     [this](const Values& args) { OnRandomEvent(args.at(0).As<CarType>(), args.at(1).As<int>()); });
  DelegeteManager::AddEventListener(CSExtensions::EnumToString(NPCType::car), {this, &VehicleDirector::OnCar});
}

void VehicleDirector::OnMapReady() {
  luxuries_.Every(DataSceneManager::GetSponsorsTime());
  vips_.Every(DataSceneManager::GetVipCarInterval());
  PlanCars();
  cars_.FirstIn(kFirstCar);
  // The tutorial boat begins parked. StandAt runs no Visit, so no arrival is reported and nobody
  // is let off.
  if (Lessons::IsTutorial)
    if (const Ref<CarBase> boat = Place(CarType::boat, NPCPointType::GuestPoint)) boat->StandAt(CarType::boat);
}

void VehicleDirector::OnRegionBuilt(const std::string& region) {
  if (region == VehicleKind::Of(KindHere(Group::car)).stop) PlanCars();
}

// The more places, the more cars.
void VehicleDirector::PlanCars() {
  int places = 0;
  PointManager::GetParkingPointNum(VehicleKind::Of(KindHere(Group::car)).stop, places);
  Fire("Msg_UpdateParkNum", {places, Parameters::STOP_CAR_NUM});
  // A car time of 60 and 3 places give one car every 20 seconds. Without places the interval is
  // set to 0 instead of dividing by zero.
  cars_.Every(places > 0 ? DataSceneManager::GetCarTime() / static_cast<float>(places) : 0);
}

void VehicleDirector::OnFrame() {
  if (!Manager().Open()) return;
  const float seconds = Time::Delta();
  if (cars_.Next(seconds)) DriveIn(KindHere(Group::car));
  // The VIP clock stands still while such a vehicle is coming or waiting. A visit that is due but
  // not allowed by VipMayCome is asked for again next frame, because Restart runs only when it is
  // let in.
  if (!Coming(Group::vip)) vips_.Pass(seconds);
  if (vips_.Due() && VipMayCome()) {
    vips_.Restart();
    DriveIn(KindHere(Group::vip));
  }
  // The order of the two conditions matters: Next isn't called while a luxury vehicle is here, so
  // its clock stands still too.
  if (!Coming(Group::luxury) && luxuries_.Next(seconds)) DriveIn(KindHere(Group::luxury));
}

CarType VehicleDirector::KindHere(Group group) {
  const map_rules::Traffic* here = map_rules::FindTraffic(Row("Scene", MapId()).Text("traffic"));
  // A scene whose traffic name isn't found gets the first set. The values of Group serve as
  // indices into kinds, so both must keep the same order.
  return (here ? *here : map_rules::kTraffic[0]).kinds[static_cast<int>(group)];
}

Ref<CarBase> VehicleDirector::Coming(Group group) const {
  // A leaving vehicle stays in car_list_ until it reports itself gone; skipping it here keeps it
  // from holding back its successor.
  for (const auto& [id, car] : car_list_)
    if (car && car->Kind().group == group && !car->Leaving()) return car;
  return nullptr;
}

Ref<CarBase> VehicleDirector::DriveIn(CarType carType) {
  const Ref<CarBase> car = Place(carType, NPCPointType::BornPoint);
  if (car) car->DriveIn(carType);
  return car;
}

Ref<CarBase> VehicleDirector::Place(CarType carType, NPCPointType point) {
  const VehicleKind& kind = VehicleKind::Of(carType);
  const Ref<Object> born = PointManager::GetMovePointTran(kind.born, point, false);
  if (!born) return nullptr;  // where it would stop isn't built yet
  const auto who = NPCManager::OneOf([=](const NPCInfos& infos) { return infos.carType == carType; });
  const char* behaviour = kind.way == VehicleKind::Way::flies ? "HelicopterAction" : "CarBase";
  const Ref<ActionBase> npc = Manager().CreateNPC(who, behaviour, born);
  if (!npc) return nullptr;
  // Both behaviours have to yield a CarBase here, the helicopter's too, as the result is used at
  // once.
  const Ref<CarBase> car = npc->Get<CarBase>();
  car_list_[car->GetId()] = car;
  const auto vip = [](const NPCInfos& infos) { return infos.customType == CustomType::vipGambler; };
  const auto guest = kind.group == Group::vip ? NPCManager::OneOf(vip) : nullptr;
  // Written for the other groups as well, so that a vehicle used before doesn't keep the name of
  // an earlier passenger.
  car->passenger = guest ? guest->name : "";
  if (kind.group == Group::bus) Fire("Msg_TutorialFirstBus", {car->object()});
  return car;
}

void VehicleDirector::OnCar(EventData& data) {
  const auto found = car_list_.find(data.value1.As<int>());
  if (found == car_list_.end()) return;
  const Ref<CarBase> car = found->second;
  // One event serves two reports: a real type means that the vehicle has reached the stop in
  // value3, CarType::none that it is gone.
  if (data.value2.As<CarType>() != CarType::none) return LetOff(car, data.value3.As<Ref<Object>>());
  car_list_.erase(found);
  for (const auto& [id, guest] : Get<GuestDirector>()->Guests())
    if (guest && guest->GetExclusiveCar() == car) guest->SetExclusiveCar(nullptr);  // it goes home on foot
  Manager().Release(car);
}

// The nearest pavement; for cars the lane before their bay, where that is nearer.
static Ref<Object> ExitAt(const CarBase& car, Ref<Object> stop) {
  const Ref<Object> pavement = PointManager::GetNearPointByPointType(stop, NPCPointType::GetOffPoint);
  if (car.Kind().group != VehicleKind::Group::car || car.GetCarType() == CarType::boat) return pavement;
  const Ref<Object> lane = PointManager::GetNearPointByPointType(stop, NPCPointType::MovePoint);
  const auto way = [&](const Ref<Object>& exit) { return glm::distance(exit->Position(), stop->Position()); };
  // With the lane 2 metres from the stop and the pavement 5, guests get off at the lane; at equal
  // distance the pavement wins.
  return way(lane) < way(pavement) ? lane : pavement;
}

void VehicleDirector::LetOff(Ref<CarBase> car, Ref<Object> stop) {
  const Ref<Object> exit = ExitAt(*car, stop);
  GuestDirector& guests = *Get<GuestDirector>();
  switch (car->Kind().group) {
    case Group::car: {
      const int number = GuestDirector::GroupSize(DataSceneManager::GetCarNum());
      const bool alone = Lessons::FirstLesson();
      // A negative size sends the car off with nobody let out, in the first lesson too, because
      // this test comes before the size is replaced by 1.
      if (number < 0) return car->DriveAway();
      guests.EntranceOneByOne(CustomType::normalGambler, exit, alone ? 1 : number, car);
      break;
    }
    case Group::bus:
      // The exit found above isn't used for buses; LetOffBus picks one for each guest.
      StartTask(LetOffBus(car->GetCarType()));
      break;
    case Group::vip:
      // Ends Visit, which would otherwise run out of patience and drive off without its guest.
      car->StopDoing();  // it waits for its guest from now on
      guests.EntranceOneByOne(CustomType::vipGambler, exit, 1, car);
      break;
    case Group::luxury:
      Later(car->Kind().way == VehicleKind::Way::appears ? kCoffinSeconds : 0,
            [=, &guests] { guests.EntranceOneByOne(CustomType::luxuryGambler, exit, 1, car); });
      break;
  }
}

// One by one, at any exit of the stop; then it leaves, with all others of its kind.
Task VehicleDirector::LetOffBus(CarType carType) {
  // With 3 guests they get off at 0, 1 and 2 seconds, and the buses leave at 5.
  for (int guests = 0; guests < bus_reception_num_; ++guests) {
    Get<GuestDirector>()->Entrance(
        CustomType::normalGambler,
        PointManager::GetMovePointTran(DataAreaManager::RegionId::bus_area, NPCPointType::GetOffPoint, false));
    co_await Seconds(1);
  }
  co_await Seconds(2);
  for (const auto& [id, car] : std::map(car_list_))
    if (car->GetCarType() == carType) car->DriveAway();
}

void VehicleDirector::OnRandomEvent(CarType carType, int number) {
  switch (VehicleKind::Of(carType).group) {
    case Group::car:
      break;
    case Group::bus:
      bus_reception_num_ = number;
      DriveIn(KindHere(Group::bus));
      break;
    case Group::vip:
      // For a VIP the number is an answer: 1 lets the guest in, any other value sends it away.
      DecideOnVip(number == 1);
      break;
    case Group::luxury:
      if (Coming(Group::luxury)) break;
      luxuries_.Restart();
      // A map whose luxury kind is neither of these two still gets the car here; its own kind
      // comes by the stream in OnFrame.
      DriveIn(KindHere(Group::luxury) == CarType::luxury_helicopter ? CarType::luxury_helicopter : CarType::luxury_car);
      break;
  }
}

// The player has let the guest of the waiting vehicle in, or sends it away.
void VehicleDirector::DecideOnVip(bool comesIn) {
  const Ref<CarBase> car = Coming(Group::vip);
  if (!car) return;
  // With an interval of 300 and a VIP time of 120, the next one is set to 420 after a guest let
  // in, and to 300 after one sent away.
  vips_.Every(DataSceneManager::GetVipCarInterval() + (comesIn ? DataSceneManager::GetVipCarTime() : 0));
  for (const auto& [id, guest] : Get<GuestDirector>()->Guests()) {
    if (!guest || guest->GetExclusiveCar() != car) continue;
    if (!comesIn) guest->Leave();
    return;  // it is here already
  }
  if (!comesIn) return car->DriveAway();
  // Park has made the stop the vehicle's end point, so a standing one can let its guest off right
  // there.
  if (car->Stands()) LetOff(car, car->GetEndPoint());
}
