/*
 * Queues scene loads and swaps the scene when one is ready and allowed. Each Advance moves a load
 * on by half of kReady, 0 to 0.45 to 0.9, and the next one changes the scene; Load starts at 0.9
 * and skips the wait.
 */
#include "engine/scenes.h"

#include <vector>

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/world_state.h"

namespace engine {

namespace {
std::string active;
std::vector<std::shared_ptr<SceneLoad>> loads;
constexpr float kReady = 0.9f;  // progress at which only the change of scene is left
}  // namespace

const std::string& Scenes::Active() { return active; }

std::shared_ptr<SceneLoad> Scenes::LoadAsync(const std::string& name) {
  auto load = std::make_shared<SceneLoad>();
  load->name_ = name;
  loads.push_back(load);
  return load;
}

void Scenes::Load(const std::string& name) { LoadAsync(name)->progress_ = kReady; }

void Scenes::Advance() {
  for (size_t i = 0; i < loads.size(); ++i) {
    // A copy of the pointer, since the callback run by Change may queue another load and move the
    // list.
    const auto load = loads[i];
    if (load->progress_ < kReady) {
      load->progress_ = std::min(kReady, load->progress_ + kReady / 2);
    } else if (load->allowed_) {
      Change(*load);
      for (size_t k = 0; k < i; ++k) loads[k]->done_ = true;  // overtaken
    }
  }
  std::erase_if(loads, [](const auto& load) { return load->done_; });
}

void Scenes::Change(SceneLoad& load) {
  // Set first, so a scene that isn't found is dropped instead of tried again; the old scene then
  // stays.
  load.done_ = true;
  const Asset<SceneAsset> scene = FindAsset<SceneAsset>(load.name_);
  if (!scene) {
    LogError("scene '{}' can't be loaded: no opened bundle holds it", load.name_);
    return;
  }
  World::ClearScene(false);
  World::FreeMemory();
  active = scene->Name();
  Time::LevelLoaded();
  World::EnterRoots(*scene->Tree()->Root());
  load.progress_ = 1;
  if (load.on_done_) Guard([] { return active + ": scene loaded"; }, load.on_done_);
}

void Scenes::Forget() {
  active.clear();
  loads.clear();
}

}  // namespace engine
