/*
 * Writes the ways held by the path graphs to the log and discards them when the waypoints change.
 */
#include "world/points/scene_paths.h"

#include <string_view>

#include "engine/log.h"

namespace {

void Print(const PathGraph& graph, std::string_view mark) {
  for (int from = 0; from < graph.Size(); ++from) {
    // Starts after `from`, so a pair is printed once and in one direction only.
    for (int to = from + 1; to < graph.Size(); ++to) {
      engine::LogInfo("{}{}->{} {}权值: {}", from, mark, to, mark, graph.Distance(from, to));
      engine::LogInfo(" {}路径：{}", mark, from);
      for (int point : graph.Way(from, to)) engine::LogInfo(" {}-> {}", mark, point);
    }
  }
}

}  // namespace

void ScenePaths::PrintAllShortestPath() const { Print(walking_, ""); }

void ScenePaths::PrintAllShortestPath1() const { Print(visit_, "visit_"); }

void ScenePaths::ForgetPaths() {
  // All three graphs go together.
  for (PathGraph* graph : {&walking_, &visitCar_, &visit_}) graph->Forget();
}
