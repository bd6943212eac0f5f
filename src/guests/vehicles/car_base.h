#pragma once

#include <string>

#include "guests/vehicles/vehicle_kind.h"
#include "world/characters/action_base.h"

// A vehicle that brings guests: it comes, lets them off, waits for the one it belongs to, and leaves. The event "car"
// tells of its arrival with its number, its kind and its stop, and with CarType::none that it is gone; "vip_car" that
// it stands there for a guest whom the player may let in.
class CarBase : public ActionBase {
 public:
  void DriveIn(CarType carType);
  void StandAt(CarType carType);  // parked where it was born, for lessons; brings nobody
  void DriveAway();               // its guest is back, or nobody wants it

  std::string passenger;  // template of the guest who sits inside; empty: anybody

  const VehicleKind& Kind() const { return *kind_; }
  CarType GetCarType() const { return kind_->type; }
  bool Leaving() const { return leaving_; }
  bool Stands() const { return stop_ && startPoint == stop_ && endPoint == stop_; }  // at its stop

  void Init() override;
  void SetLookAt() override;
  void SetAnimation(const std::string& aName, int key) override;
  void ProtectToReset() override;

 protected:
  enum Motion { StartCar = 1, StopCar };

  virtual Task ComeTo(Ref<Object> stop);
  virtual Task GoOut();
  void ShowLamps(bool lit);

 private:
  Task Visit();
  Task Leave();
  Task PassGate();
  Task ReverseInto(Ref<Object> bay);
  Task BackRound(Vec3 corner, Vec3 road, Vec3 side, float radius);
  void Prepare(CarType carType);
  void Park(Ref<Object> stop);
  void FreeStop();
  void ReportGone();
  void Count(bool parked);
  void HoldIfAny(const char* part, bool shown);
  Ref<CarBase> CarAhead() const;

  const VehicleKind* kind_ = &VehicleKind::Of(CarType::normal_car);
  Ref<Object> gate_, stop_;
  bool counted_ = false;  // among the parked vehicles
  bool leaving_ = false;
};
