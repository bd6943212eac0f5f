/*
 * Two security routines, each an endless loop in Work(). One guard stays put and polls for
 * characters close by, turning to whoever it finds. The other walks from dealer point to dealer
 * point and ends each round at the service table. Both loops suspend on a timer in each pass,
 * which lets the rest of the game run.
 */
#include <cmath>

#include "engine/physics/physics.h"
#include "frame/define.h"
#include "staff/employee_base.h"
#include "ui/income_bar.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

// Stands beside the way and keeps an eye on whoever passes.
class ESecurityGuardAction final : public EmployeeBase {
 protected:
  Task Work() override {
    object()->SetLocalPosition(object()->LocalPosition() + Vec3(0, 0, kAside));
    for (;;) {
      if (const Ref<Object> passer = Passer()) {
        Face(passer);
        co_await Seconds(kWatches);
      }
      co_await Seconds(0.5f);
    }
  }

 private:
  static constexpr float kAside = 1.5f, kNear = 2;  // metres
  static constexpr float kWatches = 3;              // seconds

  // Takes the first hit in the order the physics query returns, not the nearest. The guard's own
  // collider can lie inside the sphere, so it is skipped, and so is anything without an
  // ActionBase.
  Ref<Object> Passer() const {
    for (const Ref<engine::Collider>& collider : engine::Physics::OverlapSphere(object()->Position(), kNear))
      if (collider->object() != object() && collider->Get<ActionBase>()) return collider->object();
    return nullptr;
  }
};
ENGINE_COMPONENT(ESecurityGuardAction);

// Goes from dealer to dealer, collects at each table, and hands over what it has at the service table.
class ESecurityPatrolAction final : public EmployeeBase {
 public:
  ESecurityPatrolAction() { stopDistance = 1; }

 protected:
  Task Work() override {
    for (;;) {
      for (const Ref<Object>& dealer : PointManager::GetDealerPoints()) co_await CollectMoney(dealer);
      co_await CollectMoney(
          PointManager::GetMovePointTran(DataAreaManager::RegionId::service_table, NPCPointType::StaffPoint, false));
      // If there are no places at all, CollectMoney returns at once and this is the only pause;
      // without it the loop would never yield.
      co_await Seconds(1);
    }
  }

 private:
  static constexpr float kCollects = 5;  // seconds

  Task CollectMoney(Ref<Object> place) {
    if (!place) co_return;
    Animate(Define::AnimatKey::stationToWalk);
    co_await WalkTo(place);
    Animate(Define::AnimatKey::toStation);
    if (place) Face(place);
    ShowIncomeBar({.over = object(), .seconds = kCollects});
    co_await Seconds(kCollects);
  }
};
ENGINE_COMPONENT(ESecurityPatrolAction);
