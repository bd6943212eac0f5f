/*
 * Measures what it costs to open a page of the user interface. OpenPage copies a template that was
 * read beforehand, PlainNodes builds as many simple nodes for comparison, and ReadPage turns the
 * text into a template. Page supplies the same text to the first and the last.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/template_reader.h"
#include "engine/ui.h"
#include "engine/world.h"
#include "engine/world_state.h"

// A list page as the game opens them: 200 objects, most of them with a picture or a text.
static std::string Page() {
  // Each row has 6 objects, so 33 rows make 198, and Page and List bring them to 200.
  std::string rows;
  for (int row = 0; row < 33; ++row)
    rows += R"(<image name="Row" at="0,10" size="900,120" color="#ffffff">
        <image name="Icon" anchor="left" size="96,96"/><text name="Name" text="Roulette table" font-size="36"/>
        <button name="Buy" anchor="right" size="220,90"><text name="Text" text="100"/></button><panel name="Gap"/></image>)";
  return "<panel name='Page' anchor='stretch'><panel name='List'>" + rows + "</panel></panel>";
}

static void OpenPage(benchmark::State& state) {
  const auto page = engine::ReadTemplate(Page(), "page.xml");
  const auto canvas = engine::Instantiate(engine::ReadTemplate("<canvas/>", "canvas.xml")->Root());
  for (auto _ : state) {
    engine::Ref<engine::Object> copy = engine::Instantiate(page->Root(), canvas);
    // Removing the copy isn't timed, but it has to happen in each round, or the canvas would fill
    // up with pages.
    state.PauseTiming();
    engine::Destroy(copy);
    engine::World::Start();
    engine::World::FreeMemory();
    state.ResumeTiming();
  }
  state.counters["objects"] = static_cast<double>(page->Root()->Descendants().size()) + 1;
}
BENCHMARK(OpenPage)->Unit(benchmark::kMicrosecond);

// The least that 200 objects could cost: as many nodes with a name and a place, and two parts each.
static void PlainNodes(benchmark::State& state) {
  struct Part {
    virtual ~Part() = default;
    float numbers[20]{};
  };
  struct Node {
    std::string name;
    engine::Vec3 position;
    std::vector<std::unique_ptr<Part>> parts;
  };
  for (auto _ : state) {
    // Lives inside the loop, so freeing the nodes is timed too, unlike the clearing up in
    // OpenPage.
    std::vector<std::unique_ptr<Node>> nodes;
    for (int i = 0; i < 200; ++i) {
      nodes.push_back(std::make_unique<Node>(Node{"Node", {}, {}}));
      for (int part = 0; part < 2; ++part) nodes.back()->parts.push_back(std::make_unique<Part>());
    }
    benchmark::DoNotOptimize(nodes.data());
  }
}
BENCHMARK(PlainNodes)->Unit(benchmark::kMicrosecond);

static void ReadPage(benchmark::State& state) {
  const std::string text = Page();
  for (auto _ : state) {
    // The template is dropped at once, and FreeMemory is part of the measured time here.
    engine::ReadTemplate(text, "page.xml");
    engine::World::FreeMemory();
  }
}
BENCHMARK(ReadPage)->Unit(benchmark::kMicrosecond);
