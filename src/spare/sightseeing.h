#pragma once

#include "world/characters/action_base.h"
#include "world/points/npc_point_type.h"
#include "world/points/path_graph.h"

// Ways of their own for those who only look at the resort. Characters keep the very list of `points`.
struct TourWays {
  FindPath::PathIds points = std::make_shared<FindPath::Points>();
  PathGraph graph;

  static TourWays& OfVehicles();
  static TourWays& OfVisitors();
  void InitPath(FindPath::Points marked, const Sight& sight);
};
Sight VehiclesSight();
Sight VisitorsSight();  // on the current map

// Walks or drives on them.
class Sightseer : public ActionBase {
 public:
  void VisitCarBegin();
  void VisitBegin();

 private:
  bool SetOut(const PathGraph& ways, bool on_foot);
};

// A place to stand for, of one or the other group; `mark` takes it. Empty when there is none.
Ref<Object> GetVistMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark, int region);
