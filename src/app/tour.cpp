/*
 * Works off a look and then a queue of pages and taps, at most one in each call of Go().
 * `obstacle_` is also the state: empty means nothing is left to do, other text is the reason to
 * report if the run ended now. A step that fails stays in front and is tried again.
 */
#include "app/tour.h"

#include "app/finger.h"
#include "app/session.h"
#include "engine/clock.h"
#include "engine/physics/physics.h"
#include "frame/tables/extension_string.h"
#include "ui/page.h"
#include "world/camera_controller.h"

namespace app {

namespace {

constexpr double kBetweenSteps = 1;  // seconds, in which pages slide in and the camera travels

// "GoodsProperty:chip_room:-1"
bool OpenPage(const std::string& text) {
  // The example gives the page GoodsProperty the text "chip_room" and the number -1.
  std::vector<std::string> parts = ToStrArray2(text, ':');
  Values given;
  for (size_t i = 1; i < parts.size(); ++i) {
    if (parts[i] == "true" || parts[i] == "false")
      given.emplace_back(parts[i] == "true");
    else if (const auto number = ExtensionString::Number<int>(parts[i]))
      given.emplace_back(*number);
    else
      given.emplace_back(parts[i]);
  }
  return static_cast<bool>(Page::Open(parts[0], given));
}

// The ray goes from height 100 down to -100; where it meets nothing, the floor counts as 0.
float FloorAt(float x, float z) {
  static const engine::LayerMask solid = ~engine::Layers({"Region", "CarAndBoat", "Welcome", "Point"});
  const auto floor = engine::Physics::RayCast({x, 100, z}, {0, -1, 0}, 200, solid);
  return floor ? floor->point.y : 0;
}

}  // namespace

Tour::Tour(Session& session, const Options& options)
    : session_(session), look_(options.look), steps_(options.steps.begin(), options.steps.end()) {
  if (!look_.empty() || !steps_.empty()) obstacle_ = "the map did not open";
}

void Tour::Go() {
  if (obstacle_.empty() || !session_.InMap()) return;
  // Still 0 when the map has just opened, so the first step waits too.
  if (next_ == 0) next_ = Time::Real() + kBetweenSteps;
  if (Time::Real() < next_) return;
  if (!look_.empty()) {
    const auto [x, z, size] = ParsePlace(std::exchange(look_, ""));
    CameraController::Instance->LookAt({x, FloorAt(x, z), z}, size);
  } else {
    const auto& [opens, name] = steps_.front();
    if (opens) {
      obstacle_ = OpenPage(name) ? "" : name + " does not open";
    } else {
      obstacle_ = Tap(session_, name);
    }
    if (!obstacle_.empty()) return;  // not yet
    // `name` refers into this step, so it can go only now.
    steps_.pop_front();
  }
  next_ = Time::Real() + kBetweenSteps;
  obstacle_ = steps_.empty() ? "" : steps_.front().name + " was left out: the time was up";
}

}  // namespace app
