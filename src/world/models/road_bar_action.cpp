/*
 * Opens a road barrier for passing vehicles and shuts it again after a delay. WatchRoad polls the
 * surroundings while the road_bar event can also open the barrier; both end in
 * OnReceivePassRoadBar, which raises the arm and starts OutoDown.
 */
#include "world/models/road_bar_action.h"

#include <algorithm>

#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "world/characters/action_base.h"
#include "world/points/point_record.h"

ENGINE_COMPONENT(RoadBarAction);

void RoadBarAction::OnCreate() {
  EventData nobody;
  // Opening once at the start also fetches the animator and sets the first closing going.
  OnReceivePassRoadBar(nobody);
  DelegeteManager::AddEventListener(Define::NPCActionEvent::road_bar, {this, &RoadBarAction::OnReceivePassRoadBar});
  StartTask(WatchRoad());
}

Task RoadBarAction::WatchRoad() {
  for (EventData nobody;;) {
    co_await Seconds(0.2f);
    if (SomebodyPasses()) OnReceivePassRoadBar(nobody);
  }
}

// Buses and sponsors don't stop here; those who do are on their way to the head of the line.
bool RoadBarAction::SomebodyPasses() const {
  constexpr float kArm = 4, kSight = 7;  // metres
  static const engine::LayerMask vehicles = engine::Layers({Define::LayerName::car_and_boat});
  // The middle of the 4 m arm, 2 m to the object's right, is the centre of the search.
  const Vec3 lane = object()->Position() + object()->Right() * (kArm / 2);
  return std::ranges::any_of(
      engine::Physics::OverlapSphere(lane, kSight, vehicles), [](const Ref<engine::Collider>& part) {
        const Ref<ActionBase> vehicle = part->object()->GetInParents<ActionBase>();
        // A vehicle that hasn't begun its trip, or has no end point, doesn't open the barrier.
        const Ref<Object> goal = vehicle && vehicle->GetBegin() ? vehicle->GetEndPoint() : nullptr;
        return goal && goal->Get<PointRecord>()->pointType != NPCPointType::LineUpPoint;
      });
}

void RoadBarAction::OnReceivePassRoadBar(EventData&) {
  if (!animator_) animator_ = Get<engine::Animator>();
  animator_->SetInteger(animatKey, up);
  StartTask(shut_, OutoDown());
}

Task RoadBarAction::OutoDown() {
  co_await Seconds(1.5f);
  animator_->SetInteger(animatKey, down);
}
