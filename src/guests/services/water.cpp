/*
 * Services at the water. A guest either lies on its chair for the whole time, or walks to the
 * edge, bathes or swims in its swimsuit and gets out at the nearest edge. The start point links
 * these steps: Edge searches from it, so SwimTo has to move it along.
 */
#include <algorithm>

#include "engine/random.h"
#include "frame/define.h"
#include "guests/services/meanwhile.h"
#include "guests/services/services.h"
#include "guests/visits/custom_base.h"
#include "world/points/point_manager.h"

using namespace Define::AnimatKey;

namespace {

constexpr float kSpeed = 2;  // metres a second, swimming

// A guest without a swimsuit never goes in; the others stay out by chance.
bool StaysDry(const Ref<CustomBase>& guest) { return !guest->Swimsuit() || engine::Random::Int(0, 2) == 0; }

// On its deck chair.
Task Lie(Ref<CustomBase> guest, float seconds) {
  guest->PlaceOn(guest->Place());
  guest->Animate(lie_down);
  co_await Seconds(seconds);
}

// The place at the water's edge that is nearest to where it is or was last.
Ref<Object> Edge(const Ref<CustomBase>& guest) {
  return PointManager::GetNearPointByPointType(guest->GetStartPoint(), NPCPointType::GoSwimPoint);
}

void GetOut(const Ref<CustomBase>& guest) {
  guest->PlaceOn(Edge(guest));
  guest->Animate(toStation);
}

Task SwimTo(Ref<CustomBase> guest, Ref<Object> point) {
  const Vec3 start = guest->object()->LocalPosition();
  // Waypoints lie hightOffset above the position a figure takes there, so the goal is lowered by
  // it.
  const Vec3 way = point->LocalPosition() - Vec3(0, PointManager::hightOffset, 0) - start;
  const double begin = Time::Now();
  guest->Face(point);
  for (float share = 0; share < 1;) {
    co_await NextFrame();
    // At 2 metres a second a way of 10 metres is half done after 2.5 seconds. The lower bound of
    // 0.1 avoids dividing by zero when the guest is already there, and the cap at 1 makes it end
    // exactly on the goal.
    share = std::min(1.f, static_cast<float>(Time::Now() - begin) * kSpeed / std::max(glm::length(way), 0.1f));
    guest->object()->SetLocalPosition(start + way * share);
  }
  guest->SetStartPoint(point);
}

// In one place of the water.
Task Bathe(Ref<CustomBase> guest, float seconds, int motion, const char* effect) {
  const double end = Time::Now() + seconds;
  co_await guest->WalkTo(Edge(guest));
  const Ref<Object> spot = PointManager::GetNearPointByPointType(guest->GetStartPoint(), NPCPointType::SwimmingPoint);
  {
    // The suit comes before the splashes: it hides what the guest shows at that moment, and an
    // effect added earlier would vanish with it. The block ends before GetOut, so the guest leaves
    // the water in its own clothes.
    const InSwimsuit suit(guest);
    const Effect splashes(guest->object(), effect);
    guest->Take(spot);
    guest->PlaceOn(spot);
    guest->Animate(motion);
    guest->Sound(Define::ClipName::play_water_sound);
    co_await Seconds(static_cast<float>(end - Time::Now()));
  }
  GetOut(guest);
}

}  // namespace

namespace services {

Task Swim(Ref<CustomBase> guest, float seconds) {
  if (StaysDry(guest)) {
    co_await Lie(guest, seconds);
    co_return;
  }
  const double end = Time::Now() + seconds;
  guest->Take(nullptr);  // its deck chair is free again
  co_await guest->WalkTo(Edge(guest));
  {
    const InSwimsuit suit(guest);
    const Effect ripples(guest->object(), Define::OtherPrefabKey::EFF_youyong);
    guest->PlaceOn(PointManager::GetNearPointByPointType(guest->GetStartPoint(), NPCPointType::SwimmingPoint));
    guest->Animate(swimming);
    guest->Sound(Define::ClipName::swimming_sound);
    // The end is tested between lengths, so the last one is swum to its goal.
    while (Time::Now() < end) {
      const Ref<Object> next = PointManager::GetMovePointTran(guest->GetRegionName(), NPCPointType::SwimmingPoint);
      if (next) co_await SwimTo(guest, next);
      // Without a free point this wait keeps the loop from spinning within one frame.
      co_await NextFrame();
    }
  }
  GetOut(guest);
}

Task Paddle(Ref<CustomBase> guest, float seconds) {
  if (StaysDry(guest)) {
    co_await Lie(guest, seconds);
    co_return;
  }
  co_await Bathe(guest, seconds, paddle, Define::OtherPrefabKey::EFF_xishui);
}

Task Soak(Ref<CustomBase> guest, float seconds) {
  // No chance is involved here, unlike in StaysDry: whoever has a swimsuit goes in.
  if (!guest->Swimsuit()) {
    co_await Lie(guest, seconds);
    co_return;
  }
  co_await Bathe(guest, seconds, japanese_swim, "");
}

}  // namespace services
