#pragma once

#include <memory>
#include <vector>

#include "engine/names.h"

// Joins the waypoints of a map that see each other, for SceneHelper to work out the ways between them.
class FindPath {
 public:
  using Points = std::vector<Ref<Object>>;
  using PathIds = std::shared_ptr<Points>;  // waypoints by their number; characters keep this very list

  void InitPath(Points points);
  bool Find();  // false when there are no points
  const PathIds& GetPathIdList() const { return pathIdList; }

  // The same for the vehicles and the visitors of the sightseeing mode.
  void VisitCarInitPath(Points points);
  bool visitCarFind();
  const PathIds& GetVisitCarPathIdList() const { return visitCarPathIdList; }
  void VisitInitPath(Points points);
  bool vistFind();
  const PathIds& GetVisitPathIdList() const { return visitPathIdList; }

  void OnDispose();  // destroys the points that are left

 private:
  const PathIds pathIdList = std::make_shared<Points>();
  const PathIds visitCarPathIdList = std::make_shared<Points>();
  const PathIds visitPathIdList = std::make_shared<Points>();
};
