/*
 * Services that keep a guest in one place for the full time, with a motion, a sound and props that
 * InHand puts away afterwards. Eat also serves Dance for guests who stay at their table.
 */
#include "frame/define.h"
#include "guests/services/meanwhile.h"
#include "guests/services/services.h"
#include "guests/visits/custom_base.h"
#include "world/points/point_record.h"

using namespace Define::AnimatKey;

namespace services {

Task Eat(Ref<CustomBase> guest, float seconds) {
  const InHand dishes(guest, {"KV1_G_dao", "KV1_G_cha", "KVX_CT_shiwu"});
  guest->Animate(eat);
  guest->Sound(Define::ClipName::restaurant_eating_loop);
  co_await Seconds(seconds);
}

Task Drink(Ref<CustomBase> guest, float seconds) {
  // The guest must already have a place with a PointRecord, as both are used unchecked.
  const PointRecord& place = *guest->Place()->Get<PointRecord>();
  const bool kneels = place.pointType == NPCPointType::TailorSittingPoint || place.relationID.empty();  // no chair
  const InHand glass(guest, {"KVX_CT_yinliao"});
  guest->Animate(kneels ? japanese_drinke : drink);
  guest->Sound(Define::ClipName::bar_sound);
  co_await Seconds(seconds);
}

Task Watch(Ref<CustomBase> /*guest*/, float seconds) { co_await Seconds(seconds); }

}  // namespace services
