#pragma once

#include <map>
#include <string>

#include "frame/buses/event_data.h"
#include "guests/director/stream.h"
#include "guests/vehicles/vehicle_kind.h"
#include "world/characters/director_part.h"

class CarBase;
class CustomBase;

// The vehicles of the map: which one comes when, and who gets off.
class VehicleDirector : public DirectorPart {
 public:
  Ref<CarBase> DriveIn(CarType carType);
  const std::map<int, Ref<CarBase>>& Vehicles() const { return car_list_; }

  void OnCreate() override;
  void OnFrame() override;
  void OnMapReady() override;
  void OnRegionBuilt(const std::string& region) override;

 private:
  using Group = VehicleKind::Group;

  static CarType KindHere(Group group);
  Ref<CarBase> Place(CarType carType, NPCPointType point);
  Ref<CarBase> Coming(Group group) const;  // or standing here; not one that leaves
  void PlanCars();
  void OnCar(EventData& data);
  void LetOff(Ref<CarBase> car, Ref<Object> stop);
  Task LetOffBus(CarType carType);
  void OnRandomEvent(CarType carType, int number);
  void DecideOnVip(bool comesIn);

  std::map<int, Ref<CarBase>> car_list_;
  Stream cars_, vips_, luxuries_;
  int bus_reception_num_ = 1;  // guests of the next bus
};
