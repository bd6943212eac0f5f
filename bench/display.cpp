#include "display/display.h"

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <chrono>
#include <cstdlib>
#include <new>
#include <random>

#include "engine/drawing/rendering.h"
#include "engine/motion/animator.h"
#include "tests/world/real_map.h"

namespace {

long allocations = 0;
int draws = 0;

}  // namespace

[[gnu::noinline]] void* operator new(size_t bytes) {
  ++allocations;
  if (void* memory = std::malloc(bytes)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

constexpr int kPeople = 300;

// What the driver would draw is left out: with software rendering it takes far longer than all the rest.
void StopDriver() {
  // epoxy calls GL through global pointers, so these stay replaced until the process ends. Drawing
  // by other GL functions is neither stopped nor counted.
  epoxy_glDrawElements = [](GLenum, GLsizei, GLenum, const void*) { ++draws; };
  epoxy_glClear = [](GLbitfield) {};
  epoxy_glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
}

void AddPeople() {
  // The fixed seed gives the same crowd in each run.
  std::mt19937 random(1);
  std::uniform_real_distribution<float> x(-35, 45), z(-55, 40);
  const char* templates[] = {"nan_custom_01", "nv_custom_01", "nan_custom_03", "nv_custom_04", "KV1_nv_heguan001"};
  for (int i = 0; i < kPeople; ++i) {
    const auto person = engine::Instantiate(AIPrefabLoad::npcInfoList.at(templates[i % 5])->npc_prefab);
    person->SetPosition({x(random), 6.5f, z(random)});
    if (const auto animator = person->GetInChildren<engine::Animator>()) animator->SetInteger("play", 1 + i % 18);
  }
}

void FullMapWithItsPage(benchmark::State& state) {
  RealMap map;
  display::Display display({"bench", 1280, 720, true});
  map.Own("2", true);
  if (!map.Enter("2")) return state.SkipWithError("the map did not open");
  RealMap::Step(1);
  AddPeople();
  const auto page = Pellmora::Asset::AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("uiMainInterface"));
  page->SetParent(engine::Find("Canvas"), engine::Keep::Local);
  engine::Camera::Main()->SetSize(30);
  const auto frame = [&] {
    // Kept before the two readings, so the engine's own time and allocations stay out of the
    // result.
    engine::Engine::Frame(1 / 60.f);
    const long before = allocations;
    const auto started = std::chrono::steady_clock::now();
    display.Draw();
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - started;
    return std::pair(passed.count(), allocations - before);
  };
  // The first frames still reach the real driver, and 60 more run without it, so work done once at
  // the start isn't measured. draws has to be reset after them.
  for (int i = 0; i < 5; ++i) frame();
  StopDriver();
  for (int i = 0; i < 60; ++i) frame();
  long allocated = 0;
  draws = 0;
  for (auto _ : state) {
    const auto [seconds, made] = frame();
    state.SetIterationTime(seconds);
    allocated += made;
  }
  // kAvgIterations divides by the number of iterations: 30000 draws in 300 frames show as 100.
  state.counters["draw calls"] = benchmark::Counter(draws, benchmark::Counter::kAvgIterations);
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(allocated), benchmark::Counter::kAvgIterations);
}
BENCHMARK(FullMapWithItsPage)->Iterations(300)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
