/*
 * Sends a hostess to one guest at a time. BeginService picks one of two tasks, serving at the seat
 * or walking along with the guest; both pass into StayWith and end in GoBack, which EndService can
 * also start early. serving_ spans the whole of it, waiting_ holds a guest that hasn't been told
 * of her arrival, and home_ the parent to return to while she hangs on a guest.
 */
#include "staff/e_bunny_girl_action.h"

#include <utility>

#include "frame/define.h"
#include "frame/tables/extension_string.h"
#include "staff/patron.h"
#include "ui/income_bar.h"
#include "world/data_area_manager.h"

ENGINE_COMPONENT(EBunnyGirlAction);

namespace AnimatKey = Define::AnimatKey;
using Area = DataAreaManager::RegionId;

namespace {

constexpr const char* kTray = "KV1_G_tuopan";
constexpr float kBesideGuest = 1, kAtPlace = 0.2f;  // metres

}  // namespace

void EBunnyGirlAction::BeginService(Ref<Patron> guest, Ref<Object> guestPoint) {
  const bool special = guest->GetServiceType() == BunnyServiceType::special;
  // A special service needs a point to begin from; without it the call does nothing and she stays
  // free.
  if (!Free() || (special && !guestPoint)) return;
  serving_ = true;
  if (special) return Do(Accompany(guest, guestPoint));
  waiting_ = guest;
  Do(Serve(guest));
}

// Those of the lounge serve the whole house and are at once where they are wanted; the hostess of a private room walks.
Task EBunnyGirlAction::Serve(Ref<Patron> guest) {
  const Ref<Object> seat = guest->Place();
  const bool drink = guest->GetServiceType() == BunnyServiceType::drinking;
  Hold(kTray, drink);
  if (GetWorkRegion() == Area::service_table) PlaceOn(seat);
  Animate(drink ? AnimatKey::walk_plate : AnimatKey::stationToWalk);
  stopDistance = kBesideGuest;
  co_await WalkTo(seat);
  // The walk may end up to a metre short, so she is put exactly on the seat before the offset is
  // applied.
  PlaceOn(seat);
  // With a drink she stands half a metre to the right and half a metre back, about 0.7 from the
  // seat; otherwise 0.33 in front.
  object()->Translate(drink ? (object()->Right() - object()->Forward()) * 0.5f : object()->Forward() * 0.33f);
  Animate(drink ? AnimatKey::stand_hand : AnimatKey::sit_tap);
  ShowIncomeBar({.over = object(),
                 .seconds = ToFloat(DataAreaManager::GetHandTimeValue(Area::service_table)),
                 .area = DataAreaManager::GetRegionId(GetWorkRegion())});
  // Cleared before the guest is told, so that a later StopWork doesn't tell it a second time.
  waiting_ = nullptr;
  guest->ServerArrive(this);
  co_await StayWith(guest);
}

Task EBunnyGirlAction::Accompany(Ref<Patron> guest, Ref<Object> guestPoint) {
  PlaceOn(guestPoint);
  object()->Translate(object()->Right());
  Animate(AnimatKey::toStation);
  co_await Seconds(0.3f);
  Animate(AnimatKey::hand_in_hand);
  // Must be read before SetParent, since LeaveGuest hangs her back there.
  home_ = object()->Parent();
  object()->SetParent(guest->object(), Keep::Local);
  object()->SetLocalRotation(engine::kNoTurn);
  object()->SetLocalPosition({-0.55f, 0, 0});
  co_await StayWith(guest);
}

// Until the guest sends her back or is gone.
Task EBunnyGirlAction::StayWith(Ref<Patron> guest) {
  while (guest && guest->ActiveInScene()) co_await NextFrame();
  co_await Instead(GoBack());
}

void EBunnyGirlAction::EndService() {
  if (GetWorking() && serving_) Do(GoBack());
}

Task EBunnyGirlAction::GoBack() {
  LeaveGuest();
  Animate(AnimatKey::stationToWalk);
  co_await WalkTo(GetWorkPoint());
  TurnLike(GetWorkPoint());
  Animate(AnimatKey::toStation);
  co_await Seconds(0.6f);
  // The service lasts until she stands at her place again; an EndService on the way starts the
  // walk back anew.
  serving_ = false;
}

void EBunnyGirlAction::LeaveGuest() {
  Hold(kTray, false);
  stopDistance = kAtPlace;
  // The exchange empties home_, so a second call leaves the parent alone. That lets GoBack and
  // StopWork call this at whatever stage the service is.
  if (home_) object()->SetParent(std::exchange(home_, nullptr));
}

// A guest that still waits for her gets what it asked for all the same.
void EBunnyGirlAction::StopWork() {
  LeaveGuest();
  serving_ = false;
  if (const Ref<Patron> guest = std::exchange(waiting_, nullptr)) guest->ServerArrive(this);
}
