/*
 * Sends the welcome event when a guest walks into the trigger on its way to an end point in one of
 * two regions; the event carries that end point's name.
 */
#include "guests/welcom_trriger.h"

#include "engine/physics/collider.h"
#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "world/characters/action_base.h"
#include "world/data_area_manager.h"

ENGINE_COMPONENT(WelcomTrriger);

void WelcomTrriger::OnTriggerEnter(Ref<engine::Collider> other) {
  // The object's name, not its type, tells these guests from whatever else enters.
  if (other->object()->Name().find(CSExtensions::EnumToString(NPCType::custom)) == std::string::npos) return;
  const Ref<ActionBase> guest = other->Get<ActionBase>();
  const Ref<Object> goal = guest ? guest->GetEndPoint() : nullptr;
  if (!goal) return;
  for (const char* area : {DataAreaManager::RegionId::hot_spring, DataAreaManager::RegionId::ski_resort})
    if (goal->Name().find(area) != std::string::npos)
      DelegeteManager::DispatchEvent(Define::NPCActionEvent::welcome, goal->Name());
}
