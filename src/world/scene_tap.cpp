/*
 * Follows a press from frame to frame and reports it at its release if nothing has spoiled it.
 */
#include "world/scene_tap.h"

#include <utility>

#include "engine/input/input.h"
#include "world/scene_helper.h"

using engine::Input;

bool SceneTap::Done() {
  constexpr float kSteady = 10;  // pixels that the finger may move
  if (Input::PointerDown()) {
    place_ = Input::PointerPosition();
    pressed_ = !SceneHelper::IsPointerOnUI();
  }
  // A spoiled press stays spoiled, even if the finger returns to its place.
  if (Input::TouchCount() > 1 || glm::distance(place_, Input::PointerPosition()) >= kSteady) pressed_ = false;
  return Input::PointerUp() && std::exchange(pressed_, false) && !SceneHelper::IsPointerOnUI();
}
