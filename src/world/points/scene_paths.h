#pragma once

#include <utility>
#include <vector>

#include "world/points/path_graph.h"

// The half of SceneHelper that knows the shortest ways between waypoints, by their numbers: for everybody in the
// running game, for the vehicles of the sightseeing mode, and for its visitors.
class ScenePaths {
 public:
  using Edges = std::vector<float>;  // see PathGraph::Compute
  using Task = engine::Task;

  void ShortestPath_Floyd(const Edges& edges, int vertexNum) { walking_.Compute(edges, vertexNum); }
  void visitCar_ShortestPath_Floyd(const Edges& edges, int vertexNum) { visitCar_.Compute(edges, vertexNum); }
  void visit_ShortestPath_Floyd(const Edges& edges, int vertexNum) { visit_.Compute(edges, vertexNum); }

  std::vector<int> GetShortestPath(int v1, int v2) const { return walking_.Way(v1, v2); }
  std::vector<int> GetVisitCar_ShortestPath(int v1, int v2) const { return visitCar_.Way(v1, v2); }
  std::vector<int> GetVisit_ShortestPath(int v1, int v2) const { return visit_.Way(v1, v2); }

  // Over many frames instead of one.
  Task ShortestPath_FloydSyns(Edges edges, int vertexNum) {
    return walking_.ComputeSlowly(std::move(edges), vertexNum);
  }
  Task visitCar_ShortestPath_FloydSyns(Edges edges, int vertexNum) {
    return visitCar_.ComputeSlowly(std::move(edges), vertexNum);
  }
  Task visit_ShortestPath_FloydSyns(Edges edges, int vertexNum) {
    return visit_.ComputeSlowly(std::move(edges), vertexNum);
  }

  void PrintAllShortestPath() const;   // to the log
  void PrintAllShortestPath1() const;  // the visitors'

  bool KnowsWays(int vertexNum) const { return walking_.Knows(vertexNum); }
  void ForgetPaths();  // the next points are others, though they may be as many

 private:
  PathGraph walking_, visitCar_, visit_;
};
