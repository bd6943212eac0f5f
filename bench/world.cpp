#include <benchmark/benchmark.h>

#include <random>

#include "tests/world/real_map.h"
#include "world/characters/action_base.h"
#include "world/points/path_graph.h"
#include "world/points/point_manager.h"
#include "world/scene_helper.h"

namespace {

// Waypoints as dense as on a full map; the further apart two are, the likelier is something between them.
std::vector<float> Edges(int count) {
  std::mt19937 random(1);
  std::uniform_real_distribution<float> place(0, 100 * std::sqrt(count / 1500.f)), chance(0, 1);
  std::vector<Vec2> places(count);
  for (Vec2& spot : places) spot = {place(random), place(random)};
  // Neighbours have close numbers, as in a layout.
  std::ranges::sort(places, {}, [](Vec2 spot) { return std::pair(static_cast<int>(spot.x / 15), spot.y); });
  std::vector<float> edges(static_cast<size_t>(count) * count, PathGraph::kNoWay);
  for (size_t a = 0; a < places.size(); ++a) {
    for (size_t b = 0; b < a; ++b) {
      const float distance = glm::distance(places[a], places[b]);
      const bool joined = distance < 25 && chance(random) < std::exp(-distance / 7);
      edges[a * count + b] = edges[b * count + a] = joined ? distance : distance + PathGraph::kNoWay;
    }
  }
  return edges;
}

void AllShortestWays(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  const std::vector<float> edges = Edges(count);
  for (auto _ : state) {
    PathGraph graph;
    graph.Compute(edges, count);
    benchmark::DoNotOptimize(graph.Way(0, count - 1));
  }
}
BENCHMARK(AllShortestWays)
    ->Arg(250)
    ->Arg(500)
    ->Arg(1000)
    ->Arg(1500)
    ->Arg(2000)
    ->Arg(4000)
    ->Unit(benchmark::kMillisecond);

// Goes from one place to the next for ever.
class Wanderer : public ActionBase {
 public:
  void BreastTheYarn() override {
    ActionBase::BreastTheYarn();
    GoOn();
  }
  void GoOn() {
    do SetEndPoint(PointManager::GetMovePointTran("stairs"));
    while (GetEndPoint() == GetStartPoint());
    Begin();
  }
};

// A frame of map 2 with so many people walking.
void Walking(benchmark::State& state) {
  RealMap game;
  game.Own("2", false);
  if (!game.Enter("2")) return state.SkipWithError("map 2 can't be entered");
  for (int i = 0; i < state.range(0); ++i) game.Place<Wanderer>(PointManager::GetMovePointTran("stairs"))->GoOn();
  game.Step(2);
  for (auto _ : state) game.Step(1 / 60.f, 1 / 60.f);
}
BENCHMARK(Walking)->ArgName("people")->Arg(0)->Arg(1000)->Unit(benchmark::kMillisecond);

// What a region that opens costs: its markers see each other, and all ways are worked out again.
void RebuildingMap2(benchmark::State& state) {
  RealMap game;
  game.Own("2", true);
  if (!game.Enter("2")) return state.SkipWithError("map 2 can't be entered");
  const FindPath::Points& points = PointManager::GetPathPontsList();
  state.SetLabel(std::to_string(points.size()) + " waypoints");
  FindPath paths;
  for (auto _ : state) {
    SceneHelper::Instance().Ways.Forget();
    paths.InitPath(points);
  }
}
BENCHMARK(RebuildingMap2)->Unit(benchmark::kMillisecond);

}  // namespace
