#include "world/models/road_bar_action.h"

#include "engine/motion/animator.h"
#include "frame/buses/delegete_manager.h"
#include "frame/define.h"

ENGINE_COMPONENT(RoadBarAction);

void RoadBarAction::OnCreate() {
  EventData nobody;
  OnReceivePassRoadBar(nobody);
  DelegeteManager::AddEventListener(Define::NPCActionEvent::road_bar, {this, &RoadBarAction::OnReceivePassRoadBar});
}

void RoadBarAction::OnReceivePassRoadBar(EventData&) {
  if (!animator) animator = Get<engine::Animator>();
  animator->SetInteger(animatKey, up);
  StartTask(OutoDown());
}

Task RoadBarAction::OutoDown() {
  co_await Seconds(1.5f);
  animator->SetInteger(animatKey, down);
}
