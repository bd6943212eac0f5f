#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "tests/guests/full_house.h"

namespace {

double ProcessorSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// A frame of map 2 with so many guests in play; who goes home makes room for another one. "worst" is the longest frame,
// in milliseconds.
void Guests(benchmark::State& state) {
  FullHouse house("2");
  if (!house.Open()) return state.SkipWithError("map 2 can't be entered");
  const auto fill = [&] {
    if (std::ssize(house.guests) < state.range(0))
      house.Entrance(PointManager::GetMovePointTran("stairs"), "stairs", true);
  };
  for (int frame = 0; frame < 3000; ++frame) {
    fill();
    house.Frame(1 / 10.f);
  }
  double worst = 0;
  for (auto _ : state) {
    const double begin = ProcessorSeconds();
    fill();
    house.Frame(1 / 60.f);
    worst = std::max(worst, ProcessorSeconds() - begin);
  }
  state.counters["worst"] = worst * 1000;
  state.counters["walking"] = static_cast<double>(
      std::ranges::count_if(house.guests, [](const auto& guest) { return guest.second->GetBegin(); }));
}
BENCHMARK(Guests)
    ->ArgName("guests")
    ->Arg(0)
    ->Arg(300)
    ->Arg(1000)
    ->Arg(2000)
    ->Arg(4000)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20000);

}  // namespace
