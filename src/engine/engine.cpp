#include "engine/engine.h"

#include "engine/animator.h"
#include "engine/clock.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/main_thread.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/scenes.h"
#include "engine/settings.h"
#include "engine/tween.h"
#include "engine/web.h"
#include "engine/world_state.h"

namespace engine {

namespace {
Folders folders;
std::string version = "1.0.0";
bool started = false, running = false;
std::function<void(const std::string&)> open_address;
float fixed_left = 0;
constexpr int kMostFixedSteps = 10;  // a frame; what a long stall leaves over is dropped
}  // namespace

void Engine::Start(Folders where, uint32_t seed) {
  if (started) Stop();
  folders = std::move(where);
  Random::Seed(seed);
  Time::Restart();
  RestartInput();
  fixed_left = 0;
  started = running = true;
}

void Engine::Frame(float delta) {
  Time::Advance(delta);
  RunPosted();
  StepWeb();
  Scenes::Advance();
  World::Start();
  BeginInputFrame();
  DispatchPointer();

  fixed_left += Time::Delta();
  for (int step = 0; fixed_left >= Time::FixedStep() && step < kMostFixedSteps; ++step) {
    fixed_left -= Time::FixedStep();
    World::FixedStep();
    StepPhysics(Time::FixedStep());
  }
  if (fixed_left >= Time::FixedStep()) fixed_left = 0;

  World::Frame();
  World::Tasks(false);
  StepAnimators(Time::Delta());
  StepTweens(Time::Delta(), Time::UnscaledDelta());
  World::LateFrame();
  World::Tasks(true);
  EndInputFrame();
  World::FreeMemory();
  Settings::SaveChanges();
}

void Engine::Pause(bool paused) {
  if (paused) {
    World::TellAll([](Component& component) { component.OnPause(true); });
  } else {
    World::TellAll([](Component& component) { component.OnPause(false); });
  }
}

void Engine::Quit() { running = false; }
bool Engine::Running() { return running; }

void Engine::Stop() {
  World::TellAll([](Component& component) { component.OnQuit(); });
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
