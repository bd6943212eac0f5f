/*
 * Measures a frame of the engine with 1000 characters walking among 1000 boxes, and next to it the
 * bare arithmetic of such walks. Wanderer sets up its path, mover and animator when created; a
 * task then switches between walking and pausing while OnFrame turns and moves it. PlainLoop does
 * the same steering on plain structs, so the gap between the two results is roughly what physics,
 * animation, tasks and objects cost.
 */
#include <benchmark/benchmark.h>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/motion/animator.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/world.h"

namespace engine {
namespace {

constexpr int kCharacters = 1000;
constexpr float kFrame = 1 / 60.f, kSide = 100;  // seconds, metres

Vec3 Anywhere() { return {Random::Float(0, kSide), 0, Random::Float(0, kSide)}; }

// Follows a path of its own for ever: turned to the next point, on the floor, with a pause now and then.
class Wanderer : public Component {
 public:
  void OnCreate() override {
    for (Vec3& point : path_) point = Anywhere();
    object()->SetPosition(path_[0]);
    mover_ = object()->Add<CapsuleMover>();
    mover_->SetShape({0, 0.67f, 0}, 0.35f, 1.3f);
    animator_ = object()->Add<Animator>();
  }
  void OnStart() override { StartTask(Wander()); }
  void OnFrame() override {
    const Vec3 position = object()->Position();
    Vec3 way = path_[next_] - position;
    // Height is left out, or a difference in it would tilt the walker and could keep him from
    // getting near enough to a point.
    way.y = 0;
    // 0.04 is 0.2 metres squared. A frame of 1/60 second at 3 metres a second covers 0.05 metres,
    // so he can't step over that circle.
    if (glm::dot(way, way) < 0.04f) next_ = (next_ + 1) % std::size(path_);
    animator_->SetInteger("play", walks_ ? 1 : 0);
    if (!walks_) return;
    object()->SetRotation(LookRotation(way));
    // The 9.8 is a steady speed downwards, not an acceleration, and presses him to the floor.
    mover_->Move((object()->Forward() * 3.f - Vec3(0, 9.8f, 0)) * Time::Delta());
  }
  Task Wander() {
    for (;;) {
      co_await Seconds(Random::Float(2, 10));
      walks_ = !walks_;
    }
  }

 private:
  Vec3 path_[8]{};
  size_t next_ = 1;
  bool walks_ = true;
  Ref<CapsuleMover> mover_;
  Ref<Animator> animator_;
};

void Characters(benchmark::State& state) {
  Engine::Start({});
  const Ref<Object> floor = NewObject("Floor");
  // A box 1 high around -0.5 has its top at 0, the height of the points from Anywhere. It reaches
  // 5 metres beyond them on each side.
  floor->SetPosition({kSide / 2, -0.5f, kSide / 2});
  floor->Add<BoxCollider>()->SetSize({kSide + 10, 1, kSide + 10});
  for (int i = 0; i < 1000; ++i) {
    const Ref<Object> thing = NewObject("Thing");
    thing->SetPosition(Anywhere());
    thing->Add<BoxCollider>()->SetSize({1, 1, 1});
  }
  for (int i = 0; i < kCharacters; ++i) NewObject("Character")->Add<Wanderer>();
  // Lets the start of the components pass before anything is measured.
  for (int i = 0; i < 10; ++i) Engine::Frame(kFrame);
  for (auto _ : state) Engine::Frame(kFrame);
  Engine::Stop();
}
BENCHMARK(Characters)->Unit(benchmark::kMicrosecond);

// The least that such a frame could cost: the same steps along the same kind of paths, without an engine.
void PlainLoop(benchmark::State& state) {
  struct Walker {
    Vec3 path[8]{}, position{0};
    Quat rotation = kNoTurn;
    size_t next = 1;
  };
  std::vector<Walker> walkers(kCharacters);
  for (Walker& walker : walkers) {
    for (Vec3& point : walker.path) point = Anywhere();
    walker.position = walker.path[0];
  }
  for (auto _ : state) {
    for (Walker& walker : walkers) {
      const Vec3 way = walker.path[walker.next] - walker.position;
      if (glm::dot(way, way) < 0.04f) walker.next = (walker.next + 1) % std::size(walker.path);
      walker.rotation = LookRotation(way);
      walker.position += walker.rotation * kForward * 3.f * kFrame;
    }
    // Keeps the compiler from dropping the loop, whose results nothing else reads.
    benchmark::DoNotOptimize(walkers.data());
  }
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
