/*
 * Drives the figure's idle life as one endless task: stand, then either shake the head or walk a
 * round and go back to the starting pose. Steps set an animation through Move and then wait in
 * Stay or WalkTo. A cheer may come from outside meanwhile; the waits hold still until it is over
 * instead of being broken off.
 */
#include "store/manager_control.h"

#include "engine/motion/animator.h"
#include "engine/random.h"
#include "frame/define.h"

ENGINE_COMPONENT(ManagerControl);

using engine::Random;
namespace AnimatKey = Define::AnimatKey;

namespace {

constexpr float kStandSeconds = 2, kShakeSeconds = 2, kCheerSeconds = 3;
constexpr float kSpeed = 0.9f;  // metres a second

}  // namespace

void ManagerControl::OnStart() { StartTask(Live()); }

Task ManagerControl::Live() {
  const Vec3 place = object()->LocalPosition(), look = object()->LocalEuler();
  for (;;) {
    Move(AnimatKey::toStation);
    co_await Stay(kStandSeconds);
    if (Random::Int(0, 3) == 0) {
      Move(AnimatKey::stand_shakehead);
      co_await Stay(kShakeSeconds);
      continue;
    }
    Move(AnimatKey::stationToWalk);
    co_await Round();
    object()->SetLocalPosition(place);
    object()->SetLocalEuler(look);
  }
}

// To the first two places, in any order, then to the third.
Task ManagerControl::Round() {
  const std::vector<Ref<Object>> ends = object()->Parent()->Find("endTf")->Children();
  const int first = Random::Int(0, 2);
  co_await WalkTo(ends.at(first)->LocalPosition());
  // With first drawn from 0 and 1, 1 - first is the other place.
  co_await WalkTo(ends.at(1 - first)->LocalPosition());
  co_await WalkTo(ends.at(2)->LocalPosition());
}

Task ManagerControl::Stay(float seconds) {
  while (seconds > 0) {
    co_await NextFrame();
    // The clock stands during a cheer, so the rest of the wait still follows it.
    if (!Cheering()) seconds -= Time::Delta();
  }
}

Task ManagerControl::WalkTo(Vec3 place) {
  for (;;) {
    const Vec3 way = place - object()->LocalPosition();
    const float step = kSpeed * Time::Delta();
    // Also ends the walk at distance 0, where normalize would divide by zero.
    if (glm::length(way) <= std::max(step, 0.1f)) co_return;
    if (!Cheering()) {
      object()->SetLocalEuler({0, glm::degrees(std::atan2(way.x, way.z)), 0});
      object()->SetLocalPosition(object()->LocalPosition() + glm::normalize(way) * step);
    }
    co_await NextFrame();
  }
}

void ManagerControl::Move(int motion) {
  motion_ = motion;
  // During a cheer the motion is just kept; the callback in SetCurAnimatorPlay plays it.
  if (!Cheering()) Get<engine::Animator>()->SetInteger("play", motion);
}

void ManagerControl::SetCurAnimatorPlay() {
  cheers_until_ = Time::Now() + kCheerSeconds;
  Get<engine::Animator>()->SetInteger("play", AnimatKey::stand_cheer);
  Later(kCheerSeconds, [this] { Get<engine::Animator>()->SetInteger("play", motion_); });
}
