/*
 * Plays a short show at the altar and then ends the visit. A guest born in the restaurant region
 * takes another path: it is put on its point, sits down, and its visit routine is over. The rest
 * walk, disappear behind an effect for 4.7 seconds and vanish.
 */
#include "frame/define.h"
#include "guests/services/meanwhile.h"
#include "guests/visits/custom_base.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"

using Area = DataAreaManager::RegionId;
using namespace Define::AnimatKey;

// Walks to the altar and turns into a bat. Others keep the diners of the restaurant company.
class CVampireShowAction final : public CustomBase {
 protected:
  Task Visit() override {
    constexpr float kShow = 4.7f;  // seconds
    if (bornPoint->Get<PointRecord>()->regionName == Area::restaurant) {
      PlaceOn(bornPoint);
      Animate(toSit);
      co_return;
    }
    PlaySmokeEffect();
    const Ref<Object> altar = PointManager::GetMovePointTran(Area::altar_area, NPCPointType::SecondStaffPoint, false);
    if (!altar) co_await Instead(GoHome());
    co_await WalkTo(altar);
    TurnLike(altar);
    {
      // Both objects last as long as this block, so the guest is hidden exactly while the effect
      // plays.
      const Unseen gone(object());
      const Effect bat(Define::OtherPrefabKey::EFF_G_xixiegui, object()->Position(), object()->Euler());
      co_await Seconds(kShow);
    }
    Vanish();
  }
};
ENGINE_COMPONENT(CVampireShowAction);
