/*
 * Runs the game's life from start to stop on state kept in this file. Each frame advances the
 * clock and then runs a fixed table of parts, whose order decides what the later ones see.
 * Quitting only clears a flag that the program's loop reads; the scene is taken down when the
 * program calls Stop.
 */
#include "engine/engine.h"

#include <utility>

#include "engine/assets/settings.h"
#include "engine/assets/web.h"
#include "engine/clock.h"
#include "engine/input/input.h"
#include "engine/log.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/scenes.h"
#include "engine/world_state.h"

namespace engine {

namespace {
Folders folders;
std::string version = "1.0.0";
bool started = false, running = false, in_background = false;
std::function<void(const std::string&)> open_address;
float fixed_left = 0;
constexpr int kMostFixedSteps = 10;  // a frame; what a long stall leaves over is dropped

// One that fails keeps none of the others from running.
struct Part {
  const char* name;
  void (*run)();
};

void StepFixed() {
  // Time too short for a whole step is carried over: with steps of 0.02, a frame of 0.05 runs two
  // and leaves 0.01 for the next.
  fixed_left += Time::Delta();
  for (int step = 0; fixed_left >= Time::FixedStep() && step < kMostFixedSteps; ++step) {
    fixed_left -= Time::FixedStep();
    World::FixedStep();
    StepPhysics();
  }
  if (fixed_left >= Time::FixedStep()) fixed_left = 0;
}
}  // namespace

void Engine::Start(Folders where, uint32_t seed) {
  // A second Start ends the running game first, so its OnQuit and settings still use the old
  // folders.
  if (started) Stop();
  // Comes before the rest is set, so that the engine stays stopped if this throws. It also needs
  // `where` before the move below.
  Settings::Open(where.persistent);
  folders = std::move(where);
  Random::Seed(seed);
  Time::Restart();
  RestartInput();
  fixed_left = 0;
  started = running = true;
  in_background = false;
}

void Engine::Frame(float delta) {
  // World::Start runs twice: components made by this frame's steps get their start before the
  // picture is shown. EndInputFrame must follow all steps that read input, since it clears
  // presses.
  static constexpr Part kParts[] = {
      {"web requests", StepWeb},
      {"scenes", Scenes::Advance},
      {"starting", World::Start},
      {"input", BeginInputFrame},
      {"pointer", DispatchPointer},
      {"fixed steps", StepFixed},
      {"frame step", World::Frame},
      {"tasks", [] { World::Tasks(false); }},
      {"animators", [] { StepAnimators(Time::Delta()); }},
      {"tweens", [] { StepTweens(Time::Delta(), Time::UnscaledDelta()); }},
      {"late frame step", World::LateFrame},
      {"tasks at the end", [] { World::Tasks(true); }},
      {"starting before it is seen", World::Start},
      {"input", EndInputFrame},
      {"memory", World::FreeMemory},
      {"settings", Settings::SaveChanges},
  };
  Time::Advance(delta);
  for (const Part& part : kParts) Guard([&] { return std::string(part.name); }, part.run);
}

void Engine::Pause(bool paused) {
  // Being told the same state twice does nothing, so components hear each change once.
  if (std::exchange(in_background, paused) == paused) return;
  if (paused) {
    World::TellAll("OnPause", [](Component& component) { component.OnPause(true); });
  } else {
    World::TellAll("OnPause", [](Component& component) { component.OnPause(false); });
  }
}

void Engine::Quit() { running = false; }
bool Engine::Running() { return running; }

void Engine::Stop() {
  if (started) Pause(true);  // what is counted while the game is played is stored then
  // Components hear this while the scene still exists; settings are saved last to include what
  // they store on the way out.
  World::TellAll("OnQuit", [](Component& component) { component.OnQuit(); });
  World::ClearScene(true);
  World::FreeMemory();
  Scenes::Forget();
  Settings::Save();
  started = running = false;
}

void Engine::OpenAddress(const std::string& url) {
  LogInfo("page: {}", url);
  if (open_address) open_address(url);
}
void Engine::OnOpenAddress(std::function<void(const std::string&)> open) { open_address = std::move(open); }

const Folders& Engine::Paths() { return folders; }
const std::string& Engine::Version() { return version; }
void Engine::SetVersion(std::string text) { version = std::move(text); }

}  // namespace engine
