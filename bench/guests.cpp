#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "tests/guests/full_house.h"

namespace {

// A frame of map 2 with so many guests in play. "worst" is the longest frame in milliseconds.
void Guests(benchmark::State& state) {
  FullHouse house("2");
  if (!house.Open()) return state.SkipWithError("map 2 can't be entered");
  Parameters::STAY_TIME = 100000;
  for (int i = 0; i < state.range(0); ++i) {
    house.Entrance(PointManager::GetMovePointTran("stairs"), "stairs", true);
    house.Run(0.1f);
  }
  house.Run(120);
  double worst = 0;
  for (auto _ : state) {
    const auto begin = std::chrono::steady_clock::now();
    house.Frame(1 / 60.f);
    worst =
        std::max(worst, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  state.counters["worst"] = worst;
}
BENCHMARK(Guests)->ArgName("guests")->Arg(0)->Arg(300)->Arg(1000)->Unit(benchmark::kMillisecond)->MinTime(2);

}  // namespace

BENCHMARK_MAIN();
