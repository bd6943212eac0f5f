/*
 * Sends a test figure along the ways of the map with the camera behind it. Walk finds or makes the
 * one walker, GoOn picks a goal and gets the way from SceneHelper, and Follow walks it point by
 * point. The index in player_pos_index_ becomes the goal on setting out, so the next way is
 * reckoned from there.
 */
#include "devtools/debug/test_ai.h"

#include <fmt/format.h>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "frame/copy.h"
#include "frame/define.h"
#include "world/camera_controller.h"
#include "world/points/point_manager.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(TestAI);

namespace {

// Keeps the pace even over stretches of any length: 5 metres take 0.5 seconds.
constexpr float kSecondsAMetre = 0.1f;
constexpr float kView = 12;  // metres, half the height of the picture

Vec3 Place(int point) { return PointManager::FloorUnder(PointManager::GetPathPontsList()[point]); }

}  // namespace

std::string TestAI::Walk() {
  if (PointManager::GetPathPontsList().size() < 2) return "";
  Ref<TestAI> walker = engine::FindFirst<TestAI>();
  if (!walker) {
    const Ref<Object> person = Copy("nan_custom_01");
    person->SetPosition(Place(0));
    walker = person->Add<TestAI>();
  }
  return walker->GoOn();
}

std::string TestAI::GoOn() {
  const int from = player_pos_index_, count = static_cast<int>(PointManager::GetPathPontsList().size());
  // The remainder wraps the step round the list: from 5 of 8 points, a step of 4 leads to 1.
  player_pos_index_ = (from + engine::Random::Int(1, count)) % count;
  const std::vector<int> way = SceneHelper::Instance().Ways.Way(from, player_pos_index_);
  StartTask(walking_, Follow(way));
  CameraController::Instance->SetFollow(object(), kView);
  return fmt::format("{} → {}: {}", from, player_pos_index_, way.size());
}

// The way is taken by value, as the coroutine outlives the local vector in GoOn.
Task TestAI::Follow(std::vector<int> way) {
  Get<engine::Animator>()->SetInteger("play", Define::AnimatKey::stationToWalk);
  for (int point : way) {
    const Vec3 goal = Place(point), ahead = goal - object()->Position();
    const float seconds = glm::length(ahead) * kSecondsAMetre;
    // With x before z the angle is measured from the z axis: straight along z gives 0 degrees,
    // along x 90.
    object()->SetEuler({0, glm::degrees(std::atan2(ahead.x, ahead.z)), 0});
    engine::Tween::Move(object(), goal, seconds).Ease(engine::Ease::Linear);
    co_await Seconds(seconds);
  }
  Get<engine::Animator>()->SetInteger("play", Define::AnimatKey::toStation);
  // Lets go of the figure once the last point is reached.
  CameraController::Instance->SetFollow(nullptr, 0);
}
