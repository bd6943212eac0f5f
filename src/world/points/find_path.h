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
  const PathIds& GetPathIdList() const { return path_id_list_; }

  // The same for the vehicles and the visitors of the sightseeing mode.
  void VisitCarInitPath(Points points);
  bool visitCarFind();
  const PathIds& GetVisitCarPathIdList() const { return visit_car_path_id_list_; }
  void VisitInitPath(Points points);
  bool vistFind();
  const PathIds& GetVisitPathIdList() const { return visit_path_id_list_; }

  void OnDispose();  // destroys the points that are left

 private:
  const PathIds path_id_list_ = std::make_shared<Points>();
  const PathIds visit_car_path_id_list_ = std::make_shared<Points>();
  const PathIds visit_path_id_list_ = std::make_shared<Points>();
};
