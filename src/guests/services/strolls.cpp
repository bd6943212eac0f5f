/*
 * Services during which guests move about within their area. Each takes its end time at the start,
 * so walking counts as part of the stay. MoveTo claims a free point and walks there, or leaves the
 * guest where it is.
 */
#include "engine/random.h"
#include "frame/define.h"
#include "guests/services/meanwhile.h"
#include "guests/services/services.h"
#include "guests/visits/custom_base.h"
#include "world/points/point_manager.h"

using namespace Define::AnimatKey;

namespace {

// Its next place in the same area, if one is free.
Task MoveTo(Ref<CustomBase> guest, NPCPointType kind) {
  const Ref<Object> point = PointManager::GetMovePointTran(guest->GetRegionName(), kind, true);
  if (!point) co_return;
  // Claimed before the walk, so that no other guest heads for it meanwhile.
  guest->Take(point);
  co_await guest->WalkTo(point);
}

}  // namespace

namespace services {

// At a table, or on the floor.
Task Dance(Ref<CustomBase> guest, float seconds) {
  const double end = Time::Now() + seconds;
  const Ref<Object> table = guest->Place();
  if (engine::Random::Int(0, 2) == 0) co_await MoveTo(guest, NPCPointType::MovePoint);
  // The place is unchanged when chance kept the guest here or no floor point was free; both eat
  // for the full time. Otherwise, 4 of 30 seconds spent walking leave 26 for dancing.
  if (guest->Place() == table) {
    co_await Eat(guest, seconds);
    co_return;
  }
  guest->Animate(dance);
  co_await Seconds(static_cast<float>(end - Time::Now()));
}

// From one end of the house to the other, with a fright every few steps.
Task Shiver(Ref<CustomBase> guest, float seconds) {
  constexpr float kCalm = 5, kFright = 2;
  const auto points = PointManager::GetAllMovePointTran(guest->GetRegionName(), NPCPointType::MovePoint);
  const double end = Time::Now() + seconds;
  double fright = Time::Now() + kCalm;
  for (size_t step = 0; Time::Now() < end; ++step) {
    if (points.empty())
      co_await Seconds(kCalm);
    else
      co_await guest->WalkTo(points[step % points.size()]);
    // Frights happen on reaching a point: with walks of 2 seconds the first comes at 6, lasts
    // until 8, and the next can't come before 13.
    if (Time::Now() < fright) continue;
    guest->Animate(stand_cheer);
    co_await Seconds(kFright);
    fright = Time::Now() + kCalm;
  }
}

Task TakePictures(Ref<CustomBase> guest, float seconds) {
  constexpr float kPicture = 3;
  for (const double end = Time::Now() + seconds; Time::Now() < end;) {
    {
      // The block puts the camera away before the guest walks on.
      const InHand camera(guest, {"pictures_camera"});
      guest->Animate(take_photo);
      co_await Seconds(kPicture);
    }
    co_await MoveTo(guest, NPCPointType::GuestPoint);
  }
}

}  // namespace services
