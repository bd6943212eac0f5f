#include "engine/physics/physics.h"

#include <benchmark/benchmark.h>

#include "engine/engine.h"
#include "engine/random.h"
#include "engine/world.h"

namespace engine {
namespace {

constexpr int kWalkers = 1000, kColliders = 2000;
constexpr float kHalfSide = 60;  // metres from the middle of the map to its edge

float Anywhere() { return Random::Float(-kHalfSide, kHalfSide); }
float Lane() { return static_cast<float>(Random::Int(-14, 15)) * 4; }  // people walk along x on these

// A map of the usual size: a floor, rows of furniture, markers on the lanes between them.
struct Map {
  Map() {
    Engine::Start({});
    Add<BoxCollider>({0, -0.5f, 0})->SetSize({2 * kHalfSide + 2, 1, 2 * kHalfSide + 2});
    for (int i = 1; i < kColliders; ++i) {
      if (i % 3 == 0) {
        Add<SphereCollider>({Anywhere(), 0.7f, Lane()})->object()->SetLayer("Point");
      } else {
        Ref<BoxCollider> box = Add<BoxCollider>({Anywhere(), 0.5f, Lane() + 2});
        box->SetSize({Random::Float(0.3f, 2), 1, Random::Float(0.3f, 2)});
        box->object()->SetEuler({0, Random::Float(0, 360), 0});
      }
    }
  }
  ~Map() { Engine::Stop(); }

  template <class T>
  static Ref<T> Add(Vec3 position) {
    Ref<Object> object = NewObject("thing");
    object->SetPosition(position);
    return object->Add<T>();
  }
  static std::vector<Ref<CapsuleMover>> Crowd() {
    std::vector<Ref<CapsuleMover>> crowd;
    for (int i = 0; i < kWalkers; ++i) {
      crowd.push_back(Add<CapsuleMover>({Anywhere(), 0.01f, Lane()}));
      crowd.back()->SetShape({0, 0.67f, 0}, 0.35f, 1.3f);
      crowd.back()->SetStep(0.35f);
      crowd.back()->SetSlope(90);
      crowd.back()->object()->SetEuler({0, i % 2 ? 90.f : -90.f, 0});
    }
    return crowd;
  }
};

std::vector<std::pair<Vec3, Vec3>> Lines() {
  std::vector<std::pair<Vec3, Vec3>> lines;
  for (int i = 0; i < 20000; ++i) {
    const Vec3 from(Anywhere(), 0.7f, Anywhere());
    const float angle = Random::Float(0, 6.283f);
    lines.emplace_back(from, from + Vec3(std::cos(angle), 0, std::sin(angle)) * Random::Float(1, 25));
  }
  return lines;
}

void LineCasts(benchmark::State& state) {
  const Map map;
  const auto lines = Lines();
  for (auto _ : state) {
    int hits = 0;
    for (const auto& [from, to] : lines) hits += Physics::LineCast(from, to).has_value();
    benchmark::DoNotOptimize(hits);
  }
}
BENCHMARK(LineCasts)->Unit(benchmark::kMillisecond);

// The same lines against the upright box around each collider, one after the other.
void LineCastsInAPlainLoop(benchmark::State& state) {
  const Map map;
  const auto lines = Lines();
  std::vector<Bounds> boxes;
  for (Ref<Collider> collider : FindAll<Collider>()) boxes.push_back(collider->WorldBounds());
  for (auto _ : state) {
    int hits = 0;
    for (const auto& [from, to] : lines) {
      const Vec3 inverse = 1.f / (to - from);
      float nearest = 1;
      for (const Bounds& box : boxes) {
        const Vec3 a = (box.min - from) * inverse, b = (box.max - from) * inverse;
        const Vec3 enter = glm::min(a, b), leave = glm::max(a, b);
        const float first = std::max({enter.x, enter.y, enter.z}), last = std::min({leave.x, leave.y, leave.z});
        if (first > 0 && first <= last) nearest = std::min(nearest, first);
      }
      hits += nearest < 1;
    }
    benchmark::DoNotOptimize(hits);
  }
}
BENCHMARK(LineCastsInAPlainLoop)->Unit(benchmark::kMillisecond);

// A frame of a thousand walkers, who turn back at the edge of the map. The whole frame: each also faces its target, and
// the physics step follows.
void Walking(benchmark::State& state) {
  Map map;
  const auto crowd = Map::Crowd();
  const float frame = 1 / 60.f;
  for (auto _ : state) {
    for (Ref<CapsuleMover> guest : crowd) {
      const float x = guest->object()->Position().x, way = guest->object()->Forward().x;
      if (x * way > kHalfSide - 1) guest->object()->SetEuler({0, way > 0 ? -90.f : 90.f, 0});
      if (state.range(0)) guest->object()->SetRotation(guest->object()->Rotation());
      guest->Move((guest->object()->Forward() * 3.f - Vec3(0, 150 * frame, 0)) * frame);
    }
    if (state.range(0)) StepPhysics();
  }
}
BENCHMARK(Walking)->ArgName("whole frame")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
