/*
 * Turns a call_service event into a meeting of guest and hostess. The handler works out which
 * region she must come from and which room, if any, the service needs, then asks StaffDirector who
 * is free there. If either is lacking, a message says which; otherwise guest and hostess are each
 * told of the other.
 */
#include "frame/buses/delegete_manager.h"
#include "frame/buses/employ_event.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/cs_extensions.h"
#include "staff/e_bunny_girl_action.h"
#include "staff/patron.h"
#include "staff/staff_director.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"

using Area = DataAreaManager::RegionId;

namespace {

// Hostess is 0 and Room is 1, and the value goes out with the message, so the order matters to its
// listeners.
enum Lack { Hostess, Room };  // what the main screen hints at

void Tell(Lack lack) { Fire("Msg_BunnyGirlCurState", {lack}); }

}  // namespace

// Sends a hostess to the guest whose bubble the player has tapped.
class ServiceCalls final : public DirectorPart {
 public:
  void OnCreate() override {
    DelegeteManager::AddEventListener(CSExtensions::EnumToString(EmployEvent::call_service),
                                      {this, &ServiceCalls::OnReceiveCallService});
  }

 private:
  void OnReceiveCallService(EventData& data) {
    const Ref<Patron> guest = data.value1.As<Ref<Patron>>();
    if (!guest || !guest->Place()) return;
    // Couples are served in their own private room, all others from the lounge.
    const bool couple = guest->GetCustomType() == CustomType::companionGambler;
    const std::string region = couple ? guest->Place()->Get<PointRecord>()->regionName : Area::service_table;
    const bool special = guest->GetServiceType() == BunnyServiceType::special;
    // Empty is normal for a plain call from the lounge. A couple's room is its own waypoint,
    // checked above, so only a special call from others can fail for want of a room.
    const Ref<Object> room = couple ? guest->Place() : special ? GuestRoom() : nullptr;
    if (special && !room) return Tell(Room);
    const StaffDirector::Staff free = Get<StaffDirector>()->FreeHostesses(region);
    if (free.empty()) {
      Tell(Hostess);
      return guest->ServerArrive(nullptr);
    }
    // The list keeps the order of hiring, so the one hired earliest goes.
    const Ref<EBunnyGirlAction> hostess = free.front()->Get<EBunnyGirlAction>();
    guest->CallService(hostess, room);
    hostess->BeginService(guest, room);
  }

  static Ref<Object> GuestRoom() {
    const std::string region = PointManager::GetCorrectRegionName(Area::guest_room);
    return region.empty() ? nullptr : PointManager::GetMovePointTran(region, NPCPointType::LineUpPoint, false);
  }
};
ENGINE_COMPONENT(ServiceCalls);
