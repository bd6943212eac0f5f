#pragma once

#include <memory>
#include <vector>

#include "engine/layers.h"
#include "engine/names.h"

// Joins the waypoints of a map that see each other, for SceneHelper to work out the ways between them.
class FindPath {
 public:
  using Points = std::vector<Ref<Object>>;
  using PathIds = std::shared_ptr<Points>;  // waypoints by their number; characters keep this very list

  void InitPath(Points points);
  bool Find();  // false when there are no points
  const PathIds& GetPathIdList() const { return path_id_list_; }

  void OnDispose();  // destroys the points that are left

 private:
  const PathIds path_id_list_ = std::make_shared<Points>();
};

// Two points are joined when the line between them meets nothing else on these layers.
struct Sight {
  engine::LayerMask layers = 0;
  float reach = 0;  // metres
  const char* name = "Linecast";
  float room = 0;  // metres to either side, where there is another way
};

std::vector<float> Join(const FindPath::Points& points, const Sight& sight);  // for PathGraph
