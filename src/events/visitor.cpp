/*
 * Picks a person and a motion for a visitor's portrait: the kind gives a default person, whom a
 * waiting guest's own name or a vehicle's passenger replaces.
 */
#include "events/visitor.h"

#include "frame/define.h"
#include "guests/vehicles/car_base.h"
#include "player/kinds/npc_infos.h"
#include "ui/portrait.h"
#include "world/characters/action_base.h"

void ShowVisitor(Ref<Object> widget, Visitor kind, Ref<Object> who) {
  namespace Motion = Define::AnimatKey;
  struct Look {
    const char* person;
    int motion;
  };
  // The kind is used as the index, so a new one needs its row at the same place.
  static constexpr Look kLooks[] = {// by Visitor
                                    {"nan_luxury_01", Motion::dance},
                                    {"nan_vip_01", Motion::stand_hand},
                                    {"nv_custom_02", Motion::victory},
                                    {"KV1_nan_baoan001", Motion::welcome}};
  const Look& look = kLooks[static_cast<int>(kind)];
  const Ref<ActionBase> waits = who ? who->Get<ActionBase>() : nullptr;
  const bool guest = waits && waits->GetNPCType() == NPCType::custom;
  const Ref<CarBase> vehicle = who ? who->Get<CarBase>() : nullptr;
  std::string person = look.person;
  if (guest) person = waits->GetInfos()->name;
  // A vehicle without a named passenger keeps the default; the motion depends on the kind alone.
  if (vehicle && !vehicle->passenger.empty()) person = vehicle->passenger;
  ShowPortrait(widget, person, look.motion);
}
